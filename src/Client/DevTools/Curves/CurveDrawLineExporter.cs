namespace KX.Utility;

/// <summary>Exports the control points of curves that were drawn in a scene to the scripts' table "cfg_CurveDrawLine".</summary>
public static class CurveDrawLineExporter
{
    private static readonly LuaTableFile table = new("Src/Lua/Config/data/cfg_CurveDrawLine.lua", "cfg_CurveDrawLine");

    /// <summary>Writes a path of one or more curves to the scripts' table "cfg_CurveDrawLine". Replaces an entry with the same id.</summary>
    /// <param name="posList">The control points of each curve.</param>
    public static void ExportPath(int pathId, List<List<Vector3>> posList) =>
        table.Write($"{{pathId={pathId},paths={{{string.Concat(posList.Select(ConvertPos))}}}}},");

    private static string ConvertPos(List<Vector3> points) => $"{{length={CurveText.Length(points)},path={{{CurveText.Points(points)}}}}},";
}

/// <summary>Exports horizontal curves, given by x and z, to the scripts' table "cfg_HeiLongBo" for the wave effect.</summary>
[Exposed]
public static class CurveMeshExporter
{
    private static readonly LuaTableFile table = new("Src/Lua/Config/data/cfg_HeiLongBo.lua", "cfg_HeiLongBo");

    /// <summary>Writes a curve to the scripts' table "cfg_HeiLongBo", with <paramref name="position"/> as its key.</summary>
    /// <param name="posList">The x and z of its points.</param>
    [Exposed]
    public static void ExportPath(int position, List<Vector2> posList)
    {
        var points = posList.ConvertAll(static point => new Vector3(point.X, 0, point.Y));
        table.Write($"{{position={position},length={CurveText.Length(points)},paths={{{CurveText.Points(points)}}}}},");
    }
}

/// <summary>Formats the points and the length of a curve as Lua source.</summary>
internal static class CurveText
{
    public static string Points(List<Vector3> points) =>
        string.Join(',', points.Select(static point => $"Vector3({InvariantNumbers.Text(point.X)},{InvariantNumbers.Text(point.Y)},{InvariantNumbers.Text(point.Z)})"));

    public static string Length(List<Vector3> points)
    {
        float length = 0;
        for (int i = 1; i < points.Count; i++) length += Vector3.Distance(points[i - 1], points[i]);
        return InvariantNumbers.Text(length);
    }
}
