namespace Framework;

/// <summary>A Bézier curve: it bends towards its control points.</summary>
public sealed class BezierDrawLine : CurveDrawLine
{
    /// <summary>The number of straight segments that approximate the curve.</summary>
    public int part = 20;

    public override void InitCurve()
    {
        ReadControlPoints();
        line = new Bezier(curvePoint);
    }

    public override void CaculateCurve()
    {
        points.Clear();
        for (int i = 0; i <= part; i++) points.Add(GetPoint((float)i / part));
    }
}
