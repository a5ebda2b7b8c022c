namespace Framework;

/// <summary>A Catmull-Rom spline through its points, sampled in advance.</summary>
/// <param name="pointSize">The number of samples for each point.</param>
public sealed class CatmulRom(IReadOnlyList<Vector3> points, int pointSize) : ILinerPath
{
    private readonly List<Vector3> points = PointList(points, pointSize);

    /// <summary>The samples with an additional point at each end, for <see cref="GetPoint"/>. Created on its first call.</summary>
    private Vector3[]? control;

    public List<Vector3> GetPoints() => points;

    public Vector3 GetPoint(float progress) => Interp(control ??= PathControlPointGenerator(points), progress);

    /// <summary>Returns samples of the spline through a path: <paramref name="pointSize"/> for each of its points, and one more at the end.</summary>
    public static List<Vector3> PointList(IReadOnlyList<Vector3> path, int pointSize)
    {
        if (path.Count == 0) return [];
        var control = PathControlPointGenerator(path);
        int last = path.Count * pointSize;
        var samples = new List<Vector3>(last + 1);
        for (int i = 0; i <= last; i++) samples.Add(Interp(control, (float)i / last));
        return samples;
    }

    /// <summary>
    /// Returns a path with an additional control point at each end. The two points continue the path in a straight line, or around the loop if it is
    /// closed.
    /// </summary>
    public static Vector3[] PathControlPointGenerator(IReadOnlyList<Vector3> path)
    {
        if (path.Count < 2) return [path[0], path[0], path[0], path[0]];
        Vector3[] control = [default, .. path, default];
        bool closed = Mathx.AreEqual(control[1], control[^2]);
        control[0] = closed ? control[^3] : (2 * control[1]) - control[2];
        control[^1] = closed ? control[2] : (2 * control[^2]) - control[^3];
        return control;
    }

    /// <summary>Returns the point at a parameter from 0 to 1 of the spline, which runs from the second to the last but one control point.</summary>
    public static Vector3 Interp(ReadOnlySpan<Vector3> c, float t)
    {
        int sections = c.Length - 3;
        int i = Math.Clamp((int)(t * sections), 0, sections - 1);
        float u = (t * sections) - i;
        Vector3 a = c[i], b = c[i + 1], d = c[i + 2];
        var point = Mathx.Spline(a, b, d, c[i + 3], u);
        // Where x or y is constant, it stays so: the spline would already swerve ahead of the next bend.
        if (a.X == b.X && b.X == d.X) point.X = a.X;
        if (a.Y == b.Y && b.Y == d.Y) point.Y = a.Y;
        return point;
    }
}
