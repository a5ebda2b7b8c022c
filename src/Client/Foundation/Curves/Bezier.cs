using System.Runtime.InteropServices;

namespace Framework;

/// <summary>A Bezier curve of any degree.</summary>
public sealed class Bezier : ILinerPath
{
    private const int FewestPoints = 2;

    private const string TooFewPoints = "实例化贝塞尔曲线至少需要2个点";
    private const string TooFewLeft = "当前曲线锚点数量已经最低，不能移除锚点";
    private const string OutOfRange = "索引超出范围";
    private const string IndexTooSmall = "坐标索引参数错误（取值必须大于0）";
    private const string IndexTooLarge = "坐标索引参数错误（取值必须x小于曲线顶点的个数）";

    private readonly List<LineBezier> createdLine = [];
    private List<Vector3> points = null!;

    /// <summary>
    /// Creates a curve with at least two control points. Keeps the list itself: after changing it directly, call <see cref="CreateLine"/>.
    /// </summary>
    public Bezier(List<Vector3> points)
    {
        if (points.Count < FewestPoints) throw new ArgumentException(TooFewPoints);
        CreateLine(points);
    }

    public void CreateLine(List<Vector3> points)
    {
        this.points = points;
        createdLine.Clear();
        for (int i = 0; i < points.Count - 1; i++) createdLine.Add(new LineBezier(points[i], points[i + 1]));
    }

    public void AddPoint(Vector3 point)
    {
        points.Add(point);
        CreateLine(points);
    }

    /// <summary>Inserts a control point before the one at an index. Throws if there is none at the index.</summary>
    public void AddPointAt(int index, Vector3 point)
    {
        if ((uint)index >= (uint)points.Count) throw new ArgumentOutOfRangeException(nameof(index), OutOfRange);
        points.Insert(index, point);
        CreateLine(points);
    }

    /// <summary>Removes the points at a position, but stops when only two points are left. Throws if there are only two to begin with.</summary>
    public void RemovePoint(Vector3 point)
    {
        ThrowIfNoneToSpare();
        for (int i = 0; i < points.Count && points.Count > FewestPoints;)
        {
            if (Mathx.AreEqual(points[i], point)) points.RemoveAt(i);
            else i++;
        }

        CreateLine(points);
    }

    public void RemovePointAt(int index)
    {
        ThrowIfNoneToSpare();
        points.RemoveAt(index);
        CreateLine(points);
    }

    public void UpdatePoint(int ListIndex, Vector3 point)
    {
        if (ListIndex < 0) throw new ArgumentException(IndexTooSmall);
        if (ListIndex >= points.Count) throw new ArgumentException(IndexTooLarge);
        points[ListIndex] = point;
        CreateLine(points);
    }

    /// <summary>Returns the point at the curve parameter <paramref name="T"/>, clamped to 0 to 1, by De Casteljau's algorithm.</summary>
    public Vector3 GetPoint(float T)
    {
        var lines = CollectionsMarshal.AsSpan(createdLine);
        if (lines.IsEmpty) throw new InvalidOperationException($"Program Error : Current Line Count is:   {lines.Length}");

        T = Math.Clamp(T, 0, 1);
        Span<LineBezier> left = lines.Length <= 32 ? stackalloc LineBezier[lines.Length] : new LineBezier[lines.Length];
        lines.CopyTo(left);
        while (left.Length > 1) left = CaculateResoultLine(left, T);
        return left[0].GetPoint(T);
    }

    /// <summary>
    /// One step of De Casteljau's algorithm: connects the points at parameter T of neighbouring segments. Returns the new segments, one fewer, which
    /// overwrite the old ones.
    /// </summary>
    public static Span<LineBezier> CaculateResoultLine(Span<LineBezier> Lines, float T)
    {
        for (int i = 0; i < Lines.Length - 1; i++) Lines[i] = new LineBezier(Lines[i].GetPoint(T), Lines[i + 1].GetPoint(T));
        return Lines[..^1];
    }

    /// <summary>Returns an empty list: this path calculates its points on demand.</summary>
    public List<Vector3> GetPoints() => [];

    private void ThrowIfNoneToSpare()
    {
        if (points.Count <= FewestPoints) throw new InvalidOperationException(TooFewLeft);
    }
}
