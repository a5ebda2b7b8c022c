/*
 * Turns three points into evenly spaced steps of the curve parameter: the list and array forms
 * share one sampler, which callers with their own buffer can use directly.
 */
namespace KX.Game;

/// <summary>Samples quadratic Bézier curves.</summary>
public static class BezierUtil
{
    public static List<Vector3> GetBezierList(Vector3 startPoint, Vector3 controlPoint, Vector3 endPoint, int segmentNum, bool isContainStartPoint) =>
        [.. GetBezierArray(startPoint, controlPoint, endPoint, segmentNum, isContainStartPoint)];

    public static Vector3[] GetBezierArray(Vector3 startPoint, Vector3 controlPoint, Vector3 endPoint, int segmentNum, bool isContainStartPoint)
    {
        // N segments need N + 1 points; a negative count becomes 0, which leaves only the start
        // point, or nothing without it.
        var points = new Vector3[Math.Max(segmentNum, 0) + 1];
        Sample(points, startPoint, controlPoint, endPoint);
        return isContainStartPoint ? points : points[1..];
    }

    /// <summary>Fills <paramref name="points"/> with points along the curve, from its start to its end.</summary>
    public static void Sample(Span<Vector3> points, Vector3 start, Vector3 control, Vector3 end)
    {
        // Five points give t = 0, 0.25, 0.5, 0.75, 1. The minimum divisor of 1 keeps a single
        // point from computing 0/0.
        for (int i = 0; i < points.Length; i++) points[i] = PointAt(i / MathF.Max(points.Length - 1, 1), start, control, end);
    }

    /// <summary>
    /// The weights sum to 1; at t = 0.5 they are 0.25, 0.5 and 0.25, so the curve doesn't reach the
    /// control point.
    /// </summary>
    internal static Vector3 PointAt(float t, Vector3 p0, Vector3 p1, Vector3 p2) =>
        ((1 - t) * (1 - t) * p0) + (2 * (1 - t) * t * p1) + (t * t * p2);
}
