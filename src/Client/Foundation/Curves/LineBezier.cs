namespace Framework;

/// <summary>A straight segment between two control points of a <see cref="Bezier"/> curve, or between points calculated from them.</summary>
public record struct LineBezier(Vector3 StartPoint, Vector3 EndPoint)
{
    public readonly Vector3 GetPoint(float T) => Vector3.Lerp(StartPoint, EndPoint, Math.Clamp(T, 0, 1));

    public readonly bool isMe(Vector3 point) => Mathx.AreEqual(StartPoint, point) || Mathx.AreEqual(EndPoint, point);
}
