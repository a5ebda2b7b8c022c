using Crafts.Shapes;
using Engine.Physics;

namespace Crafts.Landscape;

/// <summary>
/// A smooth curve through given points on the map: a path, a stream, a shore. Closed
/// curves run counter-clockwise, with their inside to the left.
/// </summary>
public sealed class Course
{
    /// <summary>Minimum distance between the stored points of the curve, in metres.</summary>
    private const float Step = 1;

    private readonly Vector2[] points;
    private readonly Rect box;

    public Course(Vector2[] corners, bool isClosed = false)
    {
        IsClosed = isClosed;
        if (isClosed && Outline.SignedArea(corners) < 0) corners = [.. corners.Reverse()];
        points = corners.Length < 2 ? corners : Soften(corners, isClosed);
        box = points.Length == 0 ? default : Rect.FromMinMax(points.Aggregate(Vector2.Min), points.Aggregate(Vector2.Max));
    }

    public bool IsClosed { get; }

    public bool IsEmpty => points.Length < 2;

    /// <summary>The points of the curve, mostly 1 to 1.5 metres apart. A closed curve doesn't repeat the first one.</summary>
    public ReadOnlySpan<Vector2> Points => points;

    /// <summary>Returns the distance to the bounding box of the curve: a fast lower bound of the distance to the curve.</summary>
    public float DistanceToBounds(Vector2 place) => IsEmpty ? float.MaxValue : Vector2.Distance(place, Vector2.Clamp(place, box.Min, box.Max));

    /// <summary>Returns the distance to the curve.</summary>
    /// <param name="along">The position of the nearest point as a fractional index: 12.5 is halfway between points 12 and 13.</param>
    public float Distance(Vector2 place, out float along)
    {
        along = 0;
        float nearest = float.MaxValue;
        int segments = IsClosed ? points.Length : points.Length - 1;
        for (int i = 0; i < segments; i++)
        {
            var (from, to) = (points[i], points[(i + 1) % points.Length]);
            var way = to - from;
            float share = Math.Clamp(Vector2.Dot(place - from, way) / way.LengthSquared(), 0, 1);
            float square = Vector2.DistanceSquared(place, from + (way * share));
            if (square >= nearest) continue;
            nearest = square;
            along = i + share;
        }

        return MathF.Sqrt(nearest);
    }

    public float Distance(Vector2 place) => Distance(place, out _);

    /// <summary>Returns the signed distance to a closed curve, negative inside.</summary>
    public float SignedDistance(Vector2 place)
    {
        if (IsEmpty) return float.MaxValue;
        return Contains(place) ? -Distance(place) : Distance(place);
    }

    public bool Contains(Vector2 place) => FlatPolygon.Contains(points, place);

    /// <summary>Returns the unit vector to the left of the curve at one of its points.</summary>
    /// <param name="point">The index of the point.</param>
    public Vector2 Left(int point)
    {
        int count = points.Length;
        var from = points[IsClosed ? (point + count - 1) % count : Math.Max(point - 1, 0)];
        var to = points[IsClosed ? (point + 1) % count : Math.Min(point + 1, count - 1)];
        var way = Vector2.Normalize(to - from);
        return new Vector2(-way.Y, way.X);
    }

    /// <summary>Creates a spline through the corners and samples it at nearly even distances.</summary>
    private static Vector2[] Soften(Vector2[] corners, bool isClosed)
    {
        const int Fine = 32;
        var curve = new List<Vector2>();
        int segments = isClosed ? corners.Length : corners.Length - 1;
        for (int i = 0; i < segments; i++)
            for (int k = 0; k < Fine; k++)
                curve.Add(Between(Corner(i - 1), Corner(i), Corner(i + 1), Corner(i + 2), k / (float)Fine));
        curve.Add(Corner(segments));

        var even = new List<Vector2> { curve[0] };
        foreach (var point in curve)
            if (Vector2.Distance(point, even[^1]) >= Step) even.Add(point);
        if (isClosed && Vector2.Distance(even[^1], even[0]) < Step / 2) even.RemoveAt(even.Count - 1);
        if (!isClosed) even[^1] = curve[^1];
        return [.. even];

        Vector2 Corner(int index) => corners[isClosed ? (index + corners.Length) % corners.Length : Math.Clamp(index, 0, corners.Length - 1)];
    }

    private static Vector2 Between(Vector2 before, Vector2 from, Vector2 to, Vector2 after, float t) =>
        Mathx.Spline(before.AsVector3(), from.AsVector3(), to.AsVector3(), after.AsVector3(), t).AsVector2();
}
