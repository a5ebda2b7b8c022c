namespace Engine.Navigation.Building;

/// <summary>A corner of a grid cell in a tile of the navigation mesh, counted in cells from the tile's corner.</summary>
internal readonly record struct GridPoint(int X, int Z)
{
    /// <summary>Positive if three points turn right, negative if left, 0 if they lie on a line: twice the signed area of their triangle.</summary>
    public static long Turn(GridPoint a, GridPoint b, GridPoint c) =>
        ((long)(c.X - a.X) * (b.Z - a.Z)) - ((long)(b.X - a.X) * (c.Z - a.Z));

    public long DistanceSquaredTo(GridPoint other) =>
        ((long)(other.X - X) * (other.X - X)) + ((long)(other.Z - Z) * (other.Z - Z));
}

/// <summary>Traces the outlines of a walkable region and simplifies them within a tolerance.</summary>
/// <remarks>
/// The outer outline runs clockwise, those of holes counterclockwise. Edges to another region or tile are not simplified, since the neighbour has the
/// same edge.
/// </remarks>
internal static class OutlineTracer
{
    /// <summary>Maximum deviation of a simplified wall, in cells: enough to straighten a slanted row of cells, but less than the default
    /// distance of agents from walls.</summary>
    private const double Tolerance = 1.15;

    private readonly record struct Border(GridPoint From, GridPoint To, int Side, bool IsOpen);

    /// <summary>Returns the outlines of a walkable region and of the holes in it.</summary>
    /// <param name="simplify">Whether walls are simplified. Otherwise the outlines follow the border of every cell.</param>
    public static List<List<GridPoint>> Trace(WalkableRegion sheet, bool simplify)
    {
        var borders = FindBorders(sheet);
        var outlines = new List<List<GridPoint>>();
        while (borders.Count > 0)
        {
            var line = new List<Border>();
            var at = First(borders);
            do
            {
                line.Add(at);
                borders[at.From].Remove(at);
                if (borders[at.From].Count == 0) borders.Remove(at.From);
            }
            while (TryFollow(borders, at, out at));

            outlines.Add(Simplify(line, simplify));
        }

        outlines.RemoveAll(static outline => outline.Count < 3);
        return outlines;
    }

    private static Border First(Dictionary<GridPoint, List<Border>> borders)
    {
        foreach (var list in borders.Values) return list[0];
        throw new InvalidOperationException("There is no border left to trace.");
    }

    private static Dictionary<GridPoint, List<Border>> FindBorders(WalkableRegion sheet)
    {
        var borders = new Dictionary<GridPoint, List<Border>>();
        for (int z = 0; z < sheet.Side; z++)
        {
            for (int x = 0; x < sheet.Side; x++)
            {
                if (!sheet.Has(x, z)) continue;
                GridPoint[] corners = [new(x, z), new(x, z + 1), new(x + 1, z + 1), new(x + 1, z)];
                for (int side = 0; side < 4; side++)
                {
                    var (toX, toZ) = CompactHeightfield.GetOffset(side);
                    if (sheet.Has(x + toX, z + toZ)) continue;
                    var border = new Border(corners[side], corners[(side + 1) % 4], side, sheet.IsOpen(x, z, side));
                    if (!borders.TryGetValue(border.From, out var list)) borders[border.From] = list = new List<Border>(1);
                    list.Add(border);
                }
            }
        }

        return borders;
    }

    /// <summary>Finds the next border of an outline. Returns false at the end.</summary>
    /// <param name="borders">The remaining borders by their start.</param>
    private static bool TryFollow(Dictionary<GridPoint, List<Border>> borders, Border from, out Border next)
    {
        next = default;
        if (!borders.TryGetValue(from.To, out var candidates)) return false;
        // Where two cells touch only at a corner, the outline stays at the same cell.
        next = candidates[0];
        foreach (var candidate in candidates)
            if (candidate.Side == (from.Side + 1) % 4) next = candidate;
        return true;
    }

    private static List<GridPoint> Simplify(List<Border> line, bool simplify)
    {
        var corners = new List<GridPoint>();
        int start = line.FindIndex(border => border.IsOpen);
        if (start < 0) start = 0;

        // Open borders keep their vertices; each wall between them is simplified.
        for (int i = 0; i < line.Count;)
        {
            var border = line[(start + i) % line.Count];
            corners.Add(border.From);
            int end = i + 1;
            if (!border.IsOpen && simplify)
            {
                while (end < line.Count && !line[(start + end) % line.Count].IsOpen) end++;
                AddWall(line, start + i, start + end, corners);
            }

            i = end;
        }

        RemoveStraight(corners);
        return corners;
    }

    /// <summary>Simplifies a wall, and appends the remaining vertices, except the wall's two ends.</summary>
    /// <param name="line">The closed outline: indices past its end continue at its start.</param>
    /// <param name="to">The index after the wall's last border.</param>
    private static void AddWall(List<Border> line, int from, int to, List<GridPoint> corners)
    {
        if (to - from == line.Count)
        {
            // A closed wall has no ends: use its first vertex and the one farthest from it.
            var first = line[from % line.Count].From;
            int farthest = from;
            for (int i = from; i < to; i++)
                if (line[i % line.Count].From.DistanceSquaredTo(first) > line[farthest % line.Count].From.DistanceSquaredTo(first)) farthest = i;
            AddBetween(line, from, farthest, corners);
            corners.Add(line[farthest % line.Count].From);
            AddBetween(line, farthest, to, corners);
            return;
        }

        AddBetween(line, from, to, corners);
    }

    private static void AddBetween(List<Border> line, int from, int to, List<GridPoint> corners)
    {
        var a = line[from % line.Count].From;
        var b = line[to % line.Count].From;
        double worst = Tolerance * Tolerance;
        int worstAt = -1;
        for (int i = from + 1; i < to; i++)
        {
            double distance = DistanceSquared(line[i % line.Count].From, a, b);
            if (distance <= worst) continue;
            worst = distance;
            worstAt = i;
        }

        if (worstAt < 0) return;
        AddBetween(line, from, worstAt, corners);
        corners.Add(line[worstAt % line.Count].From);
        AddBetween(line, worstAt, to, corners);
    }

    private static double DistanceSquared(GridPoint point, GridPoint a, GridPoint b)
    {
        double x = b.X - a.X, z = b.Z - a.Z;
        double length = (x * x) + (z * z);
        double part = length == 0 ? 0 : Math.Clamp((((point.X - a.X) * x) + ((point.Z - a.Z) * z)) / length, 0, 1);
        double offX = point.X - a.X - (x * part), offZ = point.Z - a.Z - (z * part);
        return (offX * offX) + (offZ * offZ);
    }

    private static void RemoveStraight(List<GridPoint> corners)
    {
        for (int i = corners.Count - 1; i >= 0 && corners.Count > 2; i--)
        {
            var before = corners[(i + corners.Count - 1) % corners.Count];
            var after = corners[(i + 1) % corners.Count];
            if (GridPoint.Turn(before, corners[i], after) == 0) corners.RemoveAt(i);
        }
    }
}
