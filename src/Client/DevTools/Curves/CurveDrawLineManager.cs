using KX.Utility;

namespace Framework;

/// <summary>Writes all curves below it into the scripts' table of curve paths, as one entry.</summary>
[Exposed]
public sealed class CurveDrawLineManager : Behaviour
{
    [Exposed] public int pathIndex;

    private readonly List<CurveDrawLine> lines = [];
    private readonly List<List<Vector3>> pointsList = [];

    [Exposed]
    public void ExportLua()
    {
        lines.Clear();
        pointsList.Clear();
        GetComponentsInChildren(lines);
        foreach (var line in lines)
        {
            // Its control points may have moved since, or it was never drawn.
            line.InitCurve();
            pointsList.Add(line.curvePoint);
        }

        CurveDrawLineExporter.ExportPath(pathIndex, pointsList);
    }
}
