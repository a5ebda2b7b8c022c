namespace Engine.Navigation;

/// <summary>A convex area of the navigation mesh, or a convex part that obstacles leave of it.</summary>
internal readonly struct AreaShape(Vector3[] corners, NavigationHeights heights)
{
    public readonly Vector3[] Corners = corners;
    public readonly NavigationHeights Heights = heights;
    public readonly Bounds Bounds = Bounds.Of(corners);

    /// <summary>The surface area in square units, measured on the ground plane.</summary>
    public float Size => Plane.Size(Corners);

    /// <summary>Cuts an obstacle's footprint out of the area, and adds the rest as convex areas. Returns false if they don't overlap.</summary>
    public bool TryCarve(Footprint footprint, List<AreaShape> into)
    {
        if (!footprint.Touches(this)) return false;
        var rest = Corners;
        int before = into.Count;
        var outline = footprint.Corners;
        for (int i = 0; i < outline.Length && rest.Length > 2; i++)
        {
            var (outside, inside) = Divide(rest, outline[i], outline[(i + 1) % outline.Length], Heights);
            if (IsArea(outside)) into.Add(new AreaShape(outside, Heights));
            rest = inside;
        }

        if (IsArea(rest)) return true;

        // The footprint lies next to the area.
        into.RemoveRange(before, into.Count - before);
        return false;
    }

    /// <summary>Splits a convex area along one edge of an obstacle's footprint, extended to a line. Either part may be empty.</summary>
    private static (Vector3[] Outside, Vector3[] Inside) Divide(Vector3[] shape, Vector2 from, Vector2 to, NavigationHeights heights)
    {
        var outside = new List<Vector3>(shape.Length + 1);
        var inside = new List<Vector3>(shape.Length + 1);
        var along = Vector2.Normalize(to - from);
        var last = shape[^1];
        float lastSide = Side(last);
        foreach (var corner in shape)
        {
            float side = Side(corner);
            if ((side > 0 && lastSide < 0) || (side < 0 && lastSide > 0))
            {
                var crossing = Vector3.Lerp(last, corner, lastSide / (lastSide - side));
                crossing.Y = heights.GetHeight(crossing.X, crossing.Z);
                outside.Add(crossing);
                inside.Add(crossing);
            }

            if (side <= 0) outside.Add(corner);
            if (side >= 0) inside.Add(corner);
            (last, lastSide) = (corner, side);
        }

        return ([.. outside], [.. inside]);

        // The distance of a point from the dividing line: positive to its right, 0 for points very close to it.
        float Side(Vector3 point)
        {
            float distance = ((point.X - from.X) * along.Y) - ((point.Z - from.Y) * along.X);
            return MathF.Abs(distance) < 1e-3f ? 0 : distance;
        }
    }

    private static bool IsArea(Vector3[] shape) => Plane.Size(shape) > 1e-3f;
}

/// <summary>Geometry on the ground plane, which ignores heights.</summary>
internal static class Plane
{
    /// <summary>Twice the area of a triangle: positive if c is to the right of the line from a to b, negative if to the left.</summary>
    public static float Turn(Vector3 a, Vector3 b, Vector3 c) =>
        ((c.X - a.X) * (b.Z - a.Z)) - ((b.X - a.X) * (c.Z - a.Z));

    /// <summary>Returns the area of a clockwise convex polygon.</summary>
    public static float Size(ReadOnlySpan<Vector3> corners)
    {
        float sum = 0;
        for (int i = 1; i + 1 < corners.Length; i++) sum += Turn(corners[0], corners[i], corners[i + 1]);
        return sum / 2;
    }

    public static float DistanceSquared(Vector3 a, Vector3 b)
    {
        float x = a.X - b.X, z = a.Z - b.Z;
        return (x * x) + (z * z);
    }

    public static float Distance(Vector3 a, Vector3 b) => MathF.Sqrt(DistanceSquared(a, b));

    /// <summary>Returns the point of a segment that is horizontally nearest to another point.</summary>
    public static Vector3 NearestOn(Vector3 from, Vector3 to, Vector3 point)
    {
        float x = to.X - from.X, z = to.Z - from.Z;
        float square = (x * x) + (z * z);
        if (square == 0) return from;
        float part = (((point.X - from.X) * x) + ((point.Z - from.Z) * z)) / square;
        return Vector3.Lerp(from, to, Math.Clamp(part, 0, 1));
    }

    public static bool Contains(ReadOnlySpan<Vector3> corners, Vector3 point)
    {
        var from = corners[^1];
        foreach (var to in corners)
        {
            if (Turn(from, to, point) < 0) return false;
            from = to;
        }

        return true;
    }
}
