namespace Framework;

/// <summary>A Catmull-Rom spline: a curve that runs through its control points.</summary>
public sealed class CatmulRomDrawLine : CurveDrawLine
{
    /// <summary>The number of points that are sampled on the curve for each control point.</summary>
    public int part = 20;

    public override void InitCurve()
    {
        ReadControlPoints();
        line = new CatmulRom(curvePoint, part);
    }

    public override void CaculateCurve()
    {
        points.Clear();
        points.AddRange(line!.GetPoints());
    }
}
