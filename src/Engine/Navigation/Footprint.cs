namespace Engine.Navigation;

/// <summary>The ground that an obstacle blocks: a convex outline, clockwise, and the range of ground heights to which it applies.</summary>
internal sealed class Footprint
{
    private readonly float bottom;
    private readonly float top;
    private readonly Vector2 min = new(float.MaxValue);
    private readonly Vector2 max = new(float.MinValue);
    private readonly Vector2 center;

    /// <summary>Computes the ground that an obstacle blocks for the centres of agents.</summary>
    /// <param name="corners">The vertices of the obstacle, in any order.</param>
    /// <param name="room">The distance that agents' centres keep from the obstacle.</param>
    public Footprint(ReadOnlySpan<Vector3> corners, float room, NavigationSettings settings)
    {
        bottom = float.MaxValue;
        top = float.MinValue;
        var points = new List<Vector2>();
        foreach (var corner in corners)
        {
            bottom = MathF.Min(bottom, corner.Y - settings.AgentHeight);
            top = MathF.Max(top, corner.Y + settings.StepHeight);
            center += new Vector2(corner.X, corner.Z) / corners.Length;

            // An octagon around each vertex: slightly larger than the circle, with straight sides.
            for (int i = 0; i < 8; i++)
            {
                var (sine, cosine) = MathF.SinCos((i + 0.5f) * MathF.PI / 4);
                points.Add(new Vector2(corner.X, corner.Z) + (new Vector2(sine, cosine) * room * 1.0824f));
            }
        }

        Corners = GetConvexHull(points);
        foreach (var point in Corners)
        {
            min = Vector2.Min(min, point);
            max = Vector2.Max(max, point);
        }
    }

    public Vector2[] Corners { get; }

    public Vector2 Min => min;

    public Vector2 Max => max;

    /// <summary>Whether another footprint differs so little that recutting the mesh isn't worth it.</summary>
    public bool IsLike(Footprint other)
    {
        const float slack = 0.05f;
        return Vector2.Distance(min, other.min) < slack && Vector2.Distance(max, other.max) < slack
            && MathF.Abs(bottom - other.bottom) < slack && MathF.Abs(top - other.top) < slack
            && Vector2.Distance(Corners[0], other.Corners[0]) < slack;
    }

    public bool Touches(in AreaShape area)
    {
        var bounds = area.Bounds;
        if (bounds.Min.X > max.X || bounds.Max.X < min.X || bounds.Min.Z > max.Y || bounds.Max.Z < min.Y) return false;
        float height = area.Heights.GetHeight(Math.Clamp(center.X, bounds.Min.X, bounds.Max.X), Math.Clamp(center.Y, bounds.Min.Z, bounds.Max.Z));
        return height >= bottom && height <= top;
    }

    /// <summary>Returns the convex hull of points, clockwise.</summary>
    private static Vector2[] GetConvexHull(List<Vector2> points)
    {
        points.Sort(static (a, b) => a.X != b.X ? a.X.CompareTo(b.X) : a.Y.CompareTo(b.Y));
        var line = new List<Vector2>();
        AddHalf(points, line);
        points.Reverse();
        AddHalf(points, line);
        return [.. line];

        static void AddHalf(List<Vector2> points, List<Vector2> line)
        {
            int start = line.Count;
            foreach (var point in points)
            {
                while (line.Count - start > 1 && Turn(line[^2], line[^1], point) <= 1e-6f) line.RemoveAt(line.Count - 1);
                line.Add(point);
            }

            line.RemoveAt(line.Count - 1);
        }

        static float Turn(Vector2 a, Vector2 b, Vector2 c) => ((c.X - a.X) * (b.Y - a.Y)) - ((b.X - a.X) * (c.Y - a.Y));
    }
}
