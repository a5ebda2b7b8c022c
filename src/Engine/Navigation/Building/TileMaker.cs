namespace Engine.Navigation.Building;

/// <summary>Builds the convex areas and the height grids of one tile of the navigation mesh from its walkable regions.</summary>
internal sealed class TileMaker(Vector2 corner, float cell)
{
    /// <summary>Heights are stored only at every second cell, since the ground is smooth.</summary>
    private const int Coarseness = 2;

    private readonly List<Vector3> corners = [];
    private readonly List<NavigationArea> areas = [];
    private readonly List<NavigationHeights> sheets = [];

    public void Add(WalkableRegion sheet)
    {
        // In a narrow region, simplified outlines can intersect or collapse to a line. Then the exact ones are used.
        if (!ConvexParts.TryCut(OutlineTracer.Trace(sheet, simplify: true), out var parts)
            && !ConvexParts.TryCut(OutlineTracer.Trace(sheet, simplify: false), out parts))
        {
            Log.Error($"A region of the navigation tile at {corner} could not be split into convex areas and is left out.");
            return;
        }

        var heights = SampleHeights(sheet);
        foreach (var part in parts)
        {
            areas.Add(new NavigationArea(corners.Count, part.Count, sheets.Count));
            foreach (var point in part)
            {
                var place = corner + (new Vector2(point.X, point.Z) * cell);
                corners.Add(new Vector3(place.X, heights.GetHeight(place.X, place.Y), place.Y));
            }
        }

        sheets.Add(heights);
    }

    public void Fill(NavigationTile tile)
    {
        tile.Corners = [.. corners];
        tile.Areas = [.. areas];
        tile.HeightGrids = [.. sheets];
    }

    private NavigationHeights SampleHeights(WalkableRegion sheet)
    {
        int left = sheet.Side, right = 0, near = sheet.Side, far = 0;
        for (int z = 0; z < sheet.Side; z++)
        {
            for (int x = 0; x < sheet.Side; x++)
            {
                if (!sheet.Has(x, z)) continue;
                (left, right) = (Math.Min(left, x), Math.Max(right, x));
                (near, far) = (Math.Min(near, z), Math.Max(far, z));
            }
        }

        int width = ((right - left) / Coarseness) + 2, depth = ((far - near) / Coarseness) + 2;
        var heights = new float[width * depth];
        Array.Fill(heights, float.NaN);
        for (int z = 0; z < depth; z++)
            for (int x = 0; x < width; x++) heights[(z * width) + x] = Average(sheet, left + (x * Coarseness), near + (z * Coarseness));
        FillGaps(heights, width);
        return new NavigationHeights
        {
            Corner = corner + (new Vector2(left, near) * cell),
            Step = cell * Coarseness,
            Width = width,
            Heights = heights,
        };
    }

    /// <summary>Returns the average height of the up to four cells around a grid point; NaN where there are none.</summary>
    private static float Average(WalkableRegion sheet, int x, int z)
    {
        float sum = 0;
        int count = 0;
        for (int cellZ = z - 1; cellZ <= z; cellZ++)
        {
            for (int cellX = x - 1; cellX <= x; cellX++)
            {
                if (!sheet.Has(cellX, cellZ)) continue;
                sum += sheet.GetHeight(cellX, cellZ);
                count++;
            }
        }

        return count == 0 ? float.NaN : sum / count;
    }

    /// <summary>Fills the gaps (NaN) of a height grid with the nearest known height, so that lookups near an edge need no special case.</summary>
    private static void FillGaps(float[] heights, int width)
    {
        var known = new Queue<int>(Enumerable.Range(0, heights.Length).Where(index => !float.IsNaN(heights[index])));
        while (known.TryDequeue(out int index))
        {
            int x = index % width;
            if (x > 0) Grow(index - 1);
            if (x < width - 1) Grow(index + 1);
            Grow(index - width);
            Grow(index + width);

            void Grow(int next)
            {
                if ((uint)next >= heights.Length || !float.IsNaN(heights[next])) return;
                heights[next] = heights[index];
                known.Enqueue(next);
            }
        }
    }
}
