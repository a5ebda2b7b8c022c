using System.Runtime.CompilerServices;

namespace Engine.Navigation;

/// <summary>A connection from one area to a neighbour, through their common edge or an off-mesh link.</summary>
/// <param name="Target">The index of the neighbour.</param>
/// <param name="Left">The left end of the edge, seen from inside the first area; for a link, the point where it starts.</param>
/// <param name="Right">The right end of the edge; for a link, the point where it ends.</param>
internal readonly record struct Portal(int Target, Vector3 Left, Vector3 Right, bool IsLink = false);

/// <summary>The navigation mesh in use: its areas, without the parts that obstacles block, and the portals between them.</summary>
/// <remarks>
/// After a change, only the changed tiles are cut and connected again, but the arrays of all areas and portals are rebuilt.
/// That is rare but takes thousands of iterations, so the loops are marked for full optimization from the first call.
/// </remarks>
internal sealed partial class NavigationMesh
{
    private sealed class Tile
    {
        /// <summary>The stored areas in this tile, grouped by the mesh data that contains them.</summary>
        public readonly List<(NavigationMeshData Source, JoinedTile Part)> StoredParts = [];

        /// <summary>The tile's data if it can be used as stored: from one source and not cut by an obstacle. Otherwise null.</summary>
        public JoinedTile? Stored;

        public List<AreaShape> Areas = [];
        public List<AreaEdge> Inner = [], ToRight = [], Ahead = [];
        public int First;
        public bool IsStale = true;
    }

    private const int None = -1;

    private readonly Dictionary<(int X, int Z), Tile> tiles = [];
    private NavigationSettings settings = new();
    private readonly List<(int From, Portal Portal)> connections = [];

    // The areas, their portals, and the connected component of each area. Entries at the end may be unused: the arrays only grow, so that most
    // changes reuse them.
    private AreaShape[] areas = [];
    private int[] firstPortal = [0];
    private Portal[] portals = [];
    private int[] islands = [];
    private int leftmost, rightmost, nearmost, farmost;

    public NavigationSettings Settings => settings;

    /// <summary>Increases with every change of the mesh.</summary>
    public int Version { get; private set; }

    public int AreaCount { get; private set; }

    public ref readonly AreaShape GetArea(int index) => ref areas[index];

    public ReadOnlySpan<Portal> GetPortals(int area) => portals.AsSpan(firstPortal[area]..firstPortal[area + 1]);

    /// <summary>Returns the id of the area's connected component, with one-way links counted in both directions. No path leads from one component
    /// to another.</summary>
    public int GetIsland(int area) => islands[area];

    /// <summary>Adds stored areas. The next <see cref="Update"/> connects them with the existing ones where they touch. Data with another tile
    /// size is refused, and an error logged.</summary>
    public void Add(NavigationMeshData data)
    {
        if (tiles.Count == 0) settings = data.Settings;
        if (data.Settings.TileSize != settings.TileSize)
        {
            Log.Error($"The navigation mesh {data.Name} has a tile size of {data.Settings.TileSize} and can't be combined with the loaded one, which has {settings.TileSize}.");
            return;
        }

        foreach (var part in data.Joined)
        {
            if (!tiles.TryGetValue((part.X, part.Z), out var tile)) tiles[(part.X, part.Z)] = tile = new Tile();
            tile.IsStale = true;
            tile.StoredParts.Add((data, part));
        }
    }

    public void Remove(NavigationMeshData data)
    {
        foreach (var (place, tile) in tiles)
        {
            if (tile.StoredParts.RemoveAll(part => ReferenceEquals(part.Source, data)) == 0) continue;
            tile.IsStale = true;
            if (tile.StoredParts.Count > 0) continue;
            tiles.Remove(place);
            foreach (var beside in new[] { (place.X - 1, place.Z), (place.X, place.Z - 1) })
                if (tiles.TryGetValue(beside, out var neighbour)) neighbour.IsStale = true;
        }
    }

    /// <summary>Removes small connected components from mesh data, and returns the result. This mesh must contain only that data.</summary>
    /// <param name="smallest">The size from which a component is kept, in square units.</param>
    public NavigationMeshData DropSmall(NavigationMeshData data, float smallest)
    {
        var sizes = new float[AreaCount];
        for (int i = 0; i < AreaCount; i++) sizes[islands[i]] += areas[i].Size;
        foreach (var stored in data.Tiles)
        {
            int first = tiles[(stored.X, stored.Z)].First;
            stored.Areas = [.. stored.Areas.Where((_, index) => sizes[islands[first + index]] >= smallest)];
        }

        return new NavigationMeshData { Settings = data.Settings, Tiles = data.Tiles };
    }

    /// <summary>Marks the tiles under an obstacle to be rebuilt by <see cref="Update"/>.</summary>
    public void MarkStale(Footprint footprint)
    {
        var (left, near) = TileAt(footprint.Min);
        var (right, far) = TileAt(footprint.Max);
        for (int z = near; z <= far; z++)
            for (int x = left; x <= right; x++)
                if (tiles.TryGetValue((x, z), out var tile)) tile.IsStale = true;
    }

    public void Update(IReadOnlyList<Footprint> obstacles, IReadOnlyList<NavigationLink> links)
    {
        foreach (var tile in tiles.Values)
            if (tile.IsStale) Carve(tile, obstacles);

        // Edges across a border belong to the tile with the lower coordinate, which has to be updated too.
        foreach (var ((x, z), tile) in tiles) Join(tile, tiles.GetValueOrDefault((x + 1, z)), tiles.GetValueOrDefault((x, z + 1)));

        foreach (var tile in tiles.Values) tile.IsStale = false;
        LayOut(links);
        Version++;
    }

    private (int X, int Z) TileAt(Vector2 point) =>
        ((int)MathF.Floor(point.X / settings.TileSize), (int)MathF.Floor(point.Y / settings.TileSize));

    // ---- Areas -----------------------------------------------------------------------------------------------

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void Carve(Tile tile, IReadOnlyList<Footprint> obstacles)
    {
        var left = new List<AreaShape>();
        foreach (var (_, part) in tile.StoredParts) left.AddRange(part.Areas);
        bool isWhole = true;
        for (int i = 0; i < obstacles.Count; i++)
        {
            for (int area = left.Count - 1; area >= 0; area--)
            {
                if (!left[area].TryCarve(obstacles[i], left)) continue;
                left.RemoveAt(area);
                isWhole = false;
            }
        }

        tile.Stored = isWhole && tile.StoredParts.Count == 1 ? tile.StoredParts[0].Part : null;
        tile.Areas = tile.Stored?.Areas ?? left;
    }

    /// <summary>Updates the edges that areas share within a tile and with two of its neighbours. Skips what hasn't changed.</summary>
    /// <param name="right">The neighbour in the direction of +x.</param>
    /// <param name="ahead">The neighbour in the direction of +z.</param>
    private void Join(Tile tile, Tile? right, Tile? ahead)
    {
        if (tile.IsStale) tile.Inner = tile.Stored?.Inner ?? JoinedTile.FindSharedEdges(tile.Areas, tile.Areas, settings);
        if (tile.IsStale || right is { IsStale: true }) tile.ToRight = Join(tile, right, tile.Stored?.ToRight);
        if (tile.IsStale || ahead is { IsStale: true }) tile.Ahead = Join(tile, ahead, tile.Stored?.Ahead);
    }

    private List<AreaEdge> Join(Tile tile, Tile? neighbour, List<AreaEdge>? stored)
    {
        if (neighbour is null) return [];
        return stored is not null && neighbour.Stored is not null && tile.StoredParts[0].Source == neighbour.StoredParts[0].Source
            ? stored
            : JoinedTile.FindSharedEdges(tile.Areas, neighbour.Areas, settings);
    }

    // ---- Layout ----------------------------------------------------------------------------------------------

    private void LayOut(IReadOnlyList<NavigationLink> links)
    {
        int count = 0;
        (leftmost, rightmost, nearmost, farmost) = (int.MaxValue, int.MinValue, int.MaxValue, int.MinValue);
        foreach (var ((x, z), tile) in tiles)
        {
            tile.First = count;
            count += tile.Areas.Count;
            (leftmost, rightmost) = (Math.Min(leftmost, x), Math.Max(rightmost, x));
            (nearmost, farmost) = (Math.Min(nearmost, z), Math.Max(farmost, z));
        }

        AreaCount = count;
        Fit(ref areas, count);
        foreach (var tile in tiles.Values) tile.Areas.CopyTo(areas, tile.First);

        connections.Clear();
        foreach (var ((x, z), tile) in tiles)
        {
            AddPortals(tile, tile, tile.Inner);
            if (tiles.TryGetValue((x + 1, z), out var right)) AddPortals(tile, right, tile.ToRight);
            if (tiles.TryGetValue((x, z + 1), out var ahead)) AddPortals(tile, ahead, tile.Ahead);
        }

        SortPortals();
        AddLinks(links);
        FindIslands();
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void AddPortals(Tile tile, Tile otherTile, List<AreaEdge> joints)
    {
        foreach (var joint in joints)
        {
            int from = tile.First + joint.Area, to = otherTile.First + joint.Other;
            connections.Add((from, new Portal(to, joint.Left, joint.Right)));
            connections.Add((to, new Portal(from, joint.Right, joint.Left)));
        }
    }

    /// <summary>Adds portals for the off-mesh links that have both ends on the mesh. Call it when the areas are complete.</summary>
    private void AddLinks(IReadOnlyList<NavigationLink> links)
    {
        int before = connections.Count;
        for (int i = 0; i < links.Count; i++)
        {
            var (start, end) = links[i].Ends;
            int from = FindNearest(start, settings.AgentHeight, None, out var startOnMesh);
            int to = FindNearest(end, settings.AgentHeight, None, out var endOnMesh);
            if (from == None || to == None) continue;
            connections.Add((from, new Portal(to, startOnMesh, endOnMesh, IsLink: true)));
            if (links[i].IsTwoWay) connections.Add((to, new Portal(from, endOnMesh, startOnMesh, IsLink: true)));
        }

        if (connections.Count > before) SortPortals();
    }

    /// <summary>Groups the portals by the area that they lead out of (a counting sort).</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void SortPortals()
    {
        Fit(ref firstPortal, AreaCount + 2);
        Array.Clear(firstPortal, 0, AreaCount + 2);

        // The counts are stored one index ahead, so that they become the start indices while the portals are inserted.
        foreach (var (from, _) in connections) firstPortal[from + 2]++;
        for (int i = 2; i < AreaCount + 2; i++) firstPortal[i] += firstPortal[i - 1];
        Fit(ref portals, connections.Count);
        foreach (var (from, portal) in connections) portals[firstPortal[from + 1]++] = portal;
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void FindIslands()
    {
        Fit(ref islands, AreaCount);
        for (int i = 0; i < AreaCount; i++) islands[i] = i;
        foreach (var (from, portal) in connections) islands[Root(from)] = Root(portal.Target);
        for (int i = 0; i < AreaCount; i++) islands[i] = Root(i);

        int Root(int area)
        {
            while (islands[area] != area) area = islands[area] = islands[islands[area]];
            return area;
        }
    }

    private static void Fit<T>(ref T[] array, int count)
    {
        if (array.Length < count) array = new T[count + (count / 4)];
    }
}
