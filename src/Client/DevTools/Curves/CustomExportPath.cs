using System.Text;
using Addons.Tweens;
using Engine.Maths;
using KX.Utility;

namespace KX.DevTools;

/// <summary>The kinds of animals and objects that move along exported paths.</summary>
[Exposed]
public enum PathType
{
    Bird = 1,
    Fish = 2,
    Bat = 3,
    Butterfly = 4,
    FireBoll = 5,
}

/// <summary>Exports the paths among its children to a table that scripts use to move animals.</summary>
[Exposed]
public sealed class CustomExportPath : Behaviour
{
    private const string LUA_NAME = "data/animalsPath/animals_{0}_path.lua";

    private const string Notice = "--[[Notice: This lua config file is auto generate by PathEditor，don't modify it manually! --]]\n\n";

    [Exposed, Stored] public PathType pathType { get; set; } = PathType.Bird;

    [Exposed]
    public void ExportAllPath()
    {
        if (ExportFolder.Find(string.Format(LUA_NAME, $"{pathType}".ToLowerInvariant())) is not { } file) return;
        var ways = new List<PathAnimation>();
        GetComponentsInChildren(ways);
        string text = $"{Notice}local data = {{\n{string.Concat(ways.Select(Write))}}}\n\nreturn data";
        try
        {
            SafeFile.Write(file, Encoding.UTF8.GetBytes(text));
            GameLog.Log($"{ways.Count} paths were written to {file}.");
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            GameLog.LogError($"Save file {file} Error! {exception.Message}");
        }
    }

    private static string Write(PathAnimation way, int index)
    {
        (string Name, object Value)[] items =
        [
            ("key", index + 1), ("autoPlay", way.autoPlay), ("autoKill", way.autoKill), ("speedBased", way.speedBased), ("duration", way.duration), ("delay", way.delay),
            ("ease", way.ease), ("loops", way.loops), ("loopType", way.loopType), ("id", way.id), ("updateType", way.updateType), ("pathType", way.pathType),
            ("pathResolution", way.pathResolution), ("closePath", way.closePath), ("localMove", way.localMove), ("pathMode", way.pathMode),
            ("lockRotation", way.lockRotation), ("orientation", way.orientation), ("lookAhead", way.lookAhead),
        ];
        string settings = string.Concat(items.Select(static item => $"[\"{item.Name}\"] = {Text(item.Value)}, "));
        string points = string.Concat(way.wayPoints.Select(static point => $"{{{Text(point)}}}, "));
        return $"\t[{index + 1}] = {{{settings}[\"lookAtPos\"] = {{{Text(way.lookAtPos)}}},[\"wayPoints\"] = {{{points}}},}},\n";
    }

    private static string Text(object value) => value switch
    {
        bool flag => flag ? "1" : "0",
        Enum choice => $"{choice:D}",
        string text => LuaText.Quote(text),
        Vector3 point => $"{InvariantNumbers.Text(point.X)}, {InvariantNumbers.Text(point.Y)}, {InvariantNumbers.Text(point.Z)}",
        _ => LuaText.Of(value),
    };
}
