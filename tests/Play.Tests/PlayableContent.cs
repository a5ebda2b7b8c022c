/*
 * Walks through the source files and yields one array of names for each sound choice, controller
 * state, loose animation and effect. List is lazy, so a missing or malformed file shows only while
 * it is enumerated.
 */
using System.Text.Json.Nodes;
using Engine.Platform;

namespace Play.Tests;

/// <summary>The sounds, animations and effects of the sample game, read from its sources.</summary>
internal static class PlayableContent
{
    public static string Sources { get; } = Path.GetFullPath(Path.Combine(SampleGame.Artifacts, "../game"));

    /// <summary>Lists the packed content, each with the names under which it is recorded. One of them is enough.</summary>
    public static IEnumerable<string[]> List()
    {
        foreach (var sound in Read("sounds/valley.asset")["events"]!.AsArray())
            foreach (var choice in sound!["choices"]!.AsArray())
                yield return [.. choice!["clips"]!.AsArray().Select(clip => $"{sound["path"]}/{Path.GetFileNameWithoutExtension((string)clip!)}")];

        // Collects the text of all controllers, which must be complete before the loose animations
        // are looked for below.
        string controllers = "";
        foreach (string file in Find("*.controller"))
        {
            controllers += File.ReadAllText(Path.Combine(Sources, file));
            // States with neither a clip nor a blend have nothing to play and are left out.
            foreach (var state in Read(file)["layers"]!.AsArray().SelectMany(static layer => layer!["states"]!.AsArray()))
                if (state!["clip"] is not null || state["blend"] is not null) yield return [$"{Path.GetFileNameWithoutExtension(file)}/{state["name"]}"];
        }

        // The slash and the closing quote make the file name match as a whole: a controller that
        // uses "a/outrun.anim" doesn't hide run.anim.
        foreach (string file in Find("*.anim"))
            if (!controllers.Contains($"/{Path.GetFileName(file)}\"", StringComparison.Ordinal)) yield return [Path.GetFileNameWithoutExtension(file)];
        // Takes effect/a.prefab and everything below effect/prefabs, but not
        // effect/other/a.prefab.
        foreach (string file in Find("*.prefab"))
            if (file.StartsWith("effect/prefabs/", StringComparison.Ordinal) || Path.GetDirectoryName(file) == "effect") yield return [file];
    }

    /// <summary>
    /// Gives paths relative to Sources with forward slashes on every system, as the comparisons in
    /// List need them.
    /// </summary>
    private static IEnumerable<string> Find(string pattern) =>
        Directory.EnumerateFiles(Sources, pattern, SearchOption.AllDirectories).Select(static file => Path.GetRelativePath(Sources, file).Replace('\\', '/'));

    public static JsonNode Read(string file) => JsonNode.Parse(File.ReadAllText(Path.Combine(Sources, file)), documentOptions: RelaxedJson.Form)!;
}
