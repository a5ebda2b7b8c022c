namespace KX.Utility;

/// <summary>Writes curves that were drawn in a scene into the scripts' table of paths.</summary>
public static class CurveDrawLineExporter
{
    private static readonly string luaConfigPath = Path.Combine(Folders.Program, "Src/Lua/Config/data/cfg_CurveDrawLine.lua");

    /// <summary>Writes the curves of one path in the place of those that it had.</summary>
    public static void ExportPath(int pathId, List<List<Vector3>> posList) =>
        new LuaTableFile(luaConfigPath, "cfg_CurveDrawLine").Write(ObjectToLuaString(pathId, posList));

    internal static string ObjectToLuaString(int pathId, List<List<Vector3>> posList) =>
        $"{{pathId={pathId},paths={{{string.Concat(posList.Select(ConvertPos))}}}}},";

    private static string ConvertPos(List<Vector3> points) =>
        $"{{length={InvariantNumbers.Text(Measure(points))},path={{{string.Join(',', points.Select(Text))}}}}},";

    private static string Text(Vector3 point) =>
        $"Vector3({InvariantNumbers.Text(point.X)},{InvariantNumbers.Text(point.Y)},{InvariantNumbers.Text(point.Z)})";

    private static float Measure(List<Vector3> points)
    {
        float length = 0;
        for (int i = 1; i < points.Count; i++) length += Vector3.Distance(points[i - 1], points[i]);
        return length;
    }
}
