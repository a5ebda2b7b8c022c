using KX.Utility;

namespace Framework;

/// <summary>Exports the control points of the active curves below its object to the scripts' table of paths, as one entry.</summary>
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
            // The control points may have moved since the curve was last calculated, if it ever was.
            line.InitCurve();
            pointsList.Add(line.curvePoint);
        }

        CurveDrawLineExporter.ExportPath(pathIndex, pointsList);
    }
}
