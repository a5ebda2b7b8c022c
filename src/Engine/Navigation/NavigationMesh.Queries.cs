namespace Engine.Navigation;

/// <summary>Position queries on the navigation mesh, and movement that stays on it.</summary>
internal sealed partial class NavigationMesh
{
    /// <summary>Maximum number of areas that a single move examines. A move across more of them ends early.</summary>
    private const int MaxCrossings = 32;

    /// <summary>Finds the ground nearest to a point. Returns the index of its area, or -1 if there is none within the distance.</summary>
    /// <param name="island">The connected component to search, as an id from <see cref="GetIsland"/>; -1 for all.</param>
    public int FindNearest(Vector3 point, float distance, int island, out Vector3 nearest)
    {
        nearest = default;
        int found = None;
        float best = distance == float.PositiveInfinity ? float.MaxValue : distance * distance;

        if (tiles.Count == 0) return None;

        // Searches rings of tiles around the point until the next ring can't be nearer. For a point far outside it starts at the border.
        var start = Vector2.Clamp(
            new Vector2(point.X, point.Z),
            new Vector2(leftmost, nearmost) * settings.TileSize,
            new Vector2(rightmost + 1, farmost + 1) * settings.TileSize);
        var (x, z) = TileAt(start);
        float inX = start.X - (x * settings.TileSize), inZ = start.Y - (z * settings.TileSize);
        float toBorder = MathF.Min(MathF.Min(inX, settings.TileSize - inX), MathF.Min(inZ, settings.TileSize - inZ));
        int rings = Math.Max(Math.Max(x - leftmost, rightmost - x), Math.Max(z - nearmost, farmost - z));
        for (int ring = 0; ring <= rings; ring++)
        {
            float gap = ring == 0 ? 0 : toBorder + ((ring - 1) * settings.TileSize);
            if (gap * gap > best) break;
            for (int tileZ = z - ring; tileZ <= z + ring; tileZ++)
            {
                bool edge = Math.Abs(tileZ - z) == ring;
                for (int tileX = x - ring; tileX <= x + ring; tileX += edge || ring == 0 ? 1 : ring * 2)
                    if (tiles.TryGetValue((tileX, tileZ), out var tile)) FindNearest(tile, point, island, ref best, ref found, ref nearest);
            }
        }

        return found;
    }

    /// <summary>Whether a point stands on an area: within its outline, and at most half an agent's height above or below its ground.</summary>
    public bool Contains(int area, Vector3 point)
    {
        ref readonly var shape = ref areas[area];
        return Plane.Contains(shape.Corners, point)
            && MathF.Abs(shape.Heights.GetHeight(point.X, point.Z) - point.Y) <= settings.AgentHeight / 2;
    }

    public Vector3 PutOnGround(int area, Vector3 point) => point with { Y = areas[area].Heights.GetHeight(point.X, point.Z) };

    /// <summary>Returns the normal of an area's ground below or above a point.</summary>
    public Vector3 GetNormal(int area, Vector3 point)
    {
        const float step = 0.25f;
        var heights = areas[area].Heights;
        float x = heights.GetHeight(point.X + step, point.Z) - heights.GetHeight(point.X - step, point.Z);
        float z = heights.GetHeight(point.X, point.Z + step) - heights.GetHeight(point.X, point.Z - step);
        return Vector3.Normalize(new Vector3(-x, step * 2, -z));
    }

    /// <summary>Moves a point towards a target within the mesh, sliding along its border. Returns the new point on the ground.</summary>
    /// <param name="area">The area of the point before and after the move.</param>
    public Vector3 Slide(ref int area, Vector3 from, Vector3 to)
    {
        // Of all areas around the path that are connected there, take the point nearest to the target.
        Span<int> seen = stackalloc int[MaxCrossings];
        int count = 1;
        seen[0] = area;
        var middle = (from + to) / 2;
        float reach = (Plane.Distance(from, to) / 2) + 0.01f;
        float best = float.MaxValue;
        var result = from;
        for (int i = 0; i < count && best > 0; i++)
        {
            int index = seen[i];
            var candidate = Plane.Contains(areas[index].Corners, to) ? to : NearestOnOutline(areas[index].Corners, to);
            float distance = Plane.DistanceSquared(candidate, to);
            if (distance < best) (best, result, area) = (distance, candidate, index);
            foreach (ref readonly var portal in GetPortals(index))
            {
                if (portal.IsLink || count == seen.Length || seen[..count].Contains(portal.Target)) continue;
                if (Plane.Distance(Plane.NearestOn(portal.Left, portal.Right, middle), middle) <= reach) seen[count++] = portal.Target;
            }
        }

        return PutOnGround(area, result);
    }

    private void FindNearest(Tile tile, Vector3 point, int island, ref float best, ref int found, ref Vector3 nearest)
    {
        for (int i = tile.First; i < tile.First + tile.Areas.Count; i++)
        {
            if (island != None && islands[i] != island) continue;
            ref readonly var shape = ref areas[i];
            float awayX = MathF.Max(0, MathF.Max(shape.Bounds.Min.X - point.X, point.X - shape.Bounds.Max.X));
            float awayZ = MathF.Max(0, MathF.Max(shape.Bounds.Min.Z - point.Z, point.Z - shape.Bounds.Max.Z));
            if ((awayX * awayX) + (awayZ * awayZ) > best) continue;
            var candidate = PutOnGround(i, Plane.Contains(shape.Corners, point) ? point : NearestOnOutline(shape.Corners, point));
            float distance = Vector3.DistanceSquared(candidate, point);
            if (distance > best) continue;
            best = distance;
            found = i;
            nearest = candidate;
        }
    }

    private static Vector3 NearestOnOutline(ReadOnlySpan<Vector3> corners, Vector3 point)
    {
        var nearest = corners[0];
        float best = float.MaxValue;
        var from = corners[^1];
        foreach (var to in corners)
        {
            var candidate = Plane.NearestOn(from, to, point);
            float distance = Plane.DistanceSquared(candidate, point);
            if (distance < best) (best, nearest) = (distance, candidate);
            from = to;
        }

        return nearest;
    }
}
