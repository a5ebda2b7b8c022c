using System.Runtime.InteropServices;

namespace Engine.Navigation;

/// <summary>An edge that two areas share, seen from inside the first. Each area is given by its index in its own tile.</summary>
internal readonly record struct AreaEdge(int Area, int Other, Vector3 Left, Vector3 Right);

/// <summary>The stored areas of one tile, and the edges they share. Created on the thread that loads or builds the mesh.</summary>
internal sealed class JoinedTile
{
    private JoinedTile(NavigationTile stored)
    {
        (X, Z) = (stored.X, stored.Z);
        Areas = [.. stored.Areas.Select(area => new AreaShape(stored.Corners[area.First..(area.First + area.Count)], stored.HeightGrids[area.HeightGrid]))];
    }

    public int X { get; }

    public int Z { get; }

    public List<AreaShape> Areas { get; }

    /// <summary>The edges between areas of this tile.</summary>
    public List<AreaEdge> Inner { get; private set; } = [];

    /// <summary>The edges shared with the next tile in the direction of x.</summary>
    public List<AreaEdge> ToRight { get; private set; } = [];

    /// <summary>The edges shared with the next tile in the direction of z.</summary>
    public List<AreaEdge> Ahead { get; private set; } = [];

    public static JoinedTile[] Join(NavigationMeshData data)
    {
        var tiles = Array.ConvertAll(data.Tiles, static tile => new JoinedTile(tile));
        var places = tiles.ToDictionary(static tile => (tile.X, tile.Z));
        foreach (var tile in tiles)
        {
            tile.Inner = FindSharedEdges(tile.Areas, tile.Areas, data.Settings);
            if (places.TryGetValue((tile.X + 1, tile.Z), out var right)) tile.ToRight = FindSharedEdges(tile.Areas, right.Areas, data.Settings);
            if (places.TryGetValue((tile.X, tile.Z + 1), out var ahead)) tile.Ahead = FindSharedEdges(tile.Areas, ahead.Areas, data.Settings);
        }

        return tiles;
    }

    /// <summary>Finds the edges that areas of two tiles share. For the edges within one tile, pass the same list twice.</summary>
    public static List<AreaEdge> FindSharedEdges(List<AreaShape> tile, List<AreaShape> otherTile, NavigationSettings settings)
    {
        const float near = 0.01f;
        var joints = new List<AreaEdge>();
        var ones = CollectionsMarshal.AsSpan(tile);
        var others = CollectionsMarshal.AsSpan(otherTile);
        for (int i = 0; i < ones.Length; i++)
        {
            ref readonly var one = ref ones[i].Bounds;
            for (int j = ReferenceEquals(tile, otherTile) ? i + 1 : 0; j < others.Length; j++)
            {
                ref readonly var other = ref others[j].Bounds;
                if (one.Min.X <= other.Max.X + near && other.Min.X <= one.Max.X + near
                    && one.Min.Z <= other.Max.Z + near && other.Min.Z <= one.Max.Z + near) Join(i, ones[i], j, others[j], settings, joints);
            }
        }

        return joints;
    }

    private static void Join(int area, in AreaShape one, int other, in AreaShape two, NavigationSettings settings, List<AreaEdge> joints)
    {
        var from = one.Corners[^1];
        foreach (var to in one.Corners)
        {
            var otherFrom = two.Corners[^1];
            foreach (var otherTo in two.Corners)
            {
                if (TryOverlap(from, to, otherFrom, otherTo, out var left, out var right)
                    && TryPutOnGround(one.Heights, two.Heights, settings, ref left, ref right))
                    joints.Add(new AreaEdge(area, other, left, right));
                otherFrom = otherTo;
            }

            from = to;
        }
    }

    /// <summary>Finds the common part of two edges that run in opposite directions. False if there is none, or only a tiny one.</summary>
    /// <param name="left">The left end of that part, seen from inside the area of the first edge.</param>
    private static bool TryOverlap(Vector3 from, Vector3 to, Vector3 otherFrom, Vector3 otherTo, out Vector3 left, out Vector3 right)
    {
        const float touch = 0.005f;
        const float narrowest = 0.05f;
        left = right = default;
        float x = to.X - from.X, z = to.Z - from.Z;
        float length = MathF.Sqrt((x * x) + (z * z));
        if (length < narrowest) return false;
        x /= length;
        z /= length;
        if (MathF.Abs(Across(otherFrom)) > touch || MathF.Abs(Across(otherTo)) > touch) return false;
        float start = MathF.Max(0, Along(otherTo)), end = MathF.Min(length, Along(otherFrom));
        if (end - start < narrowest) return false;

        left = Vector3.Lerp(from, to, start / length);
        right = Vector3.Lerp(from, to, end / length);
        return true;

        float Along(Vector3 point) => ((point.X - from.X) * x) + ((point.Z - from.Z) * z);
        float Across(Vector3 point) => ((point.X - from.X) * z) - ((point.Z - from.Z) * x);
    }

    /// <summary>Moves the ends of a common edge to the height of the ground. False if the two areas are on different levels there.</summary>
    private static bool TryPutOnGround(NavigationHeights one, NavigationHeights other, NavigationSettings settings, ref Vector3 left, ref Vector3 right)
    {
        var middle = (left + right) / 2;
        left.Y = one.GetHeight(left.X, left.Z);
        right.Y = one.GetHeight(right.X, right.Z);
        return MathF.Abs(one.GetHeight(middle.X, middle.Z) - other.GetHeight(middle.X, middle.Z)) < settings.AgentHeight / 2;
    }
}
