/*
 * Turns the PathAnimation components below an object into Lua source that returns one table, and
 * writes it to the file chosen by the kind of path. ExportAllPath resolves the file, collects the
 * components and joins one entry from Write for each, while Text renders the single values. The
 * text is built from scratch on each export, so a path that isn't found below this object is
 * missing from the file afterwards.
 */
using System.Text;
using Addons.Tweens;
using Engine.Maths;
using KX.Utility;

namespace KX.DevTools;

/// <summary>The kinds of animals and objects that move along exported paths. Each kind has a Lua file of its own.</summary>
[Exposed]
public enum PathType
{
    Bird = 1,
    Fish = 2,
    Bat = 3,
    Butterfly = 4,
    FireBoll = 5,
}

/// <summary>Exports the active paths below its object to the Lua file from which scripts move one kind of animal. Replaces the whole file.</summary>
[Exposed]
public sealed class CustomExportPath : Behaviour
{
    private const string LUA_NAME = "data/animalsPath/animals_{0}_path.lua";

    private const string Notice = "--[[Notice: This lua config file is auto generate by PathEditor，don't modify it manually! --]]\n\n";

    [Exposed, Stored] public PathType pathType { get; set; } = PathType.Bird;

    [Exposed]
    public void ExportAllPath()
    {
        // The enum member's name, in lower case, becomes part of the file name: Bird gives
        // "data/animalsPath/animals_bird_path.lua". Renaming a member therefore changes the target
        // file. On null, GetPath has already logged the error.
        if (ExportFolder.GetPath(string.Format(LUA_NAME, $"{pathType}".ToLowerInvariant())) is not { } file) return;
        var animations = new List<PathAnimation>();
        GetComponentsInChildren(animations);
        string text = $"{Notice}local data = {{\n{string.Concat(animations.Select(Write))}}}\n\nreturn data";
        try
        {
            SafeFile.Write(file, Encoding.UTF8.GetBytes(text));
            GameLog.Log($"{animations.Count} paths were written to {file}.");
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            GameLog.LogError($"Save file {file} Error! {exception.Message}");
        }
    }

    private static string Write(PathAnimation path, int index)
    {
        (string Name, object Value)[] items =
        [
            ("key", index + 1), ("autoPlay", path.autoPlay), ("autoKill", path.autoKill), ("speedBased", path.speedBased), ("duration", path.duration), ("delay", path.delay),
            ("ease", path.ease), ("loops", path.loops), ("loopType", path.loopType), ("id", path.id), ("updateType", path.updateType), ("pathType", path.pathType),
            ("pathResolution", path.pathResolution), ("closePath", path.closePath), ("localMove", path.localMove), ("pathMode", path.pathMode),
            ("lockRotation", path.lockRotation), ("orientation", path.orientation), ("lookAhead", path.lookAhead),
        ];
        string settings = string.Concat(items.Select(static item => $"[\"{item.Name}\"] = {Text(item.Value)}, "));
        string points = string.Concat(path.wayPoints.Select(static point => $"{{{Text(point)}}}, "));
        return $"\t[{index + 1}] = {{{settings}[\"lookAtPos\"] = {{{Text(path.lookAtPos)}}},[\"wayPoints\"] = {{{points}}},}},\n";
    }

    /// <summary>
    /// Flags become 1 or 0 and enum values their number, so these cases must precede LuaText.Of,
    /// which would write "true" or the member's name. A point yields only its three numbers; the
    /// callers add the braces.
    /// </summary>
    private static string Text(object value) => value switch
    {
        bool flag => flag ? "1" : "0",
        Enum choice => $"{choice:D}",
        string text => LuaText.Quote(text),
        Vector3 point => $"{InvariantNumbers.Text(point.X)}, {InvariantNumbers.Text(point.Y)}, {InvariantNumbers.Text(point.Z)}",
        _ => LuaText.Of(value),
    };
}
