namespace Framework;

/// <summary>A curve that its control points pull towards them.</summary>
public sealed class BezierDrawLine : CurveDrawLine
{
    /// <summary>Into how many steps the curve is divided.</summary>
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
