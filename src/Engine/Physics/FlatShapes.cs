namespace Engine.Physics;

/// <summary>A 2D area that can be tested for points.</summary>
public interface IFlatShape
{
    bool Contains(Vector2 point);
}

/// <summary>A 2D circle.</summary>
public sealed class FlatCircle(Vector2 center, float radius) : IFlatShape
{
    public Vector2 Center { get; } = center;

    public float Radius { get; } = radius;

    public bool Contains(Vector2 point) => Vector2.DistanceSquared(point, Center) <= Radius * Radius;
}

/// <summary>A simple 2D polygon. It may be concave but has no holes.</summary>
public sealed class FlatPolygon : IFlatShape
{
    private readonly Vector2[] corners;

    public FlatPolygon(ReadOnlySpan<Vector2> corners) => this.corners = corners.ToArray();

    public ReadOnlySpan<Vector2> Corners => corners;

    public bool Contains(Vector2 point) => Contains(corners, point);

    /// <summary>Whether a point lies in a polygon.</summary>
    public static bool Contains(ReadOnlySpan<Vector2> corners, Vector2 point)
    {
        // It does if a line from the point to the right crosses the outline an odd number of times.
        bool inside = false;
        for (int i = 0, last = corners.Length - 1; i < corners.Length; last = i++)
        {
            var (a, b) = (corners[i], corners[last]);
            if (a.Y > point.Y == b.Y > point.Y) continue;
            if (point.X < ((b.X - a.X) * (point.Y - a.Y) / (b.Y - a.Y)) + a.X) inside = !inside;
        }

        return inside;
    }
}
