namespace Engine.Navigation;

/// <summary>Creates triangles that show the navigation mesh on the ground, for developer tools.</summary>
public static class NavigationOverlay
{
    /// <summary>Triangles with longer sides are subdivided, so that they don't dip into hills.</summary>
    private const float LongestSide = 2;

    /// <summary>Appends triangles that show the navigation mesh around a point: all areas whose bounds reach into the radius.</summary>
    /// <param name="lift">The height above the ground.</param>
    public static void Build(Vector3 center, float radius, float lift, List<Vector3> vertices, List<int> indices)
    {
        var mesh = NavigationWorld.Mesh;
        for (int i = 0; i < mesh.AreaCount; i++)
        {
            ref readonly var area = ref mesh.GetArea(i);
            if (Vector3.Distance(Vector3.Clamp(center, area.Bounds.Min, area.Bounds.Max) with { Y = center.Y }, center) > radius) continue;
            for (int corner = 2; corner < area.Corners.Length; corner++)
                Add(area.Heights, lift, area.Corners[0], area.Corners[corner - 1], area.Corners[corner], vertices, indices);
        }
    }

    private static void Add(NavigationHeights heights, float lift, Vector3 a, Vector3 b, Vector3 c, List<Vector3> vertices, List<int> indices)
    {
        float ab = Plane.Distance(a, b), bc = Plane.Distance(b, c), ca = Plane.Distance(c, a);
        if (MathF.Max(ab, MathF.Max(bc, ca)) > LongestSide)
        {
            // Cut the longest side in half.
            if (bc >= ab && bc >= ca) (a, b, c) = (b, c, a);
            else if (ca >= ab) (a, b, c) = (c, a, b);
            var middle = (a + b) / 2;
            Add(heights, lift, a, middle, c, vertices, indices);
            Add(heights, lift, middle, b, c, vertices, indices);
            return;
        }

        foreach (var corner in (ReadOnlySpan<Vector3>)[a, b, c])
        {
            indices.Add(vertices.Count);
            vertices.Add(corner with { Y = heights.GetHeight(corner.X, corner.Z) + lift });
        }
    }
}
