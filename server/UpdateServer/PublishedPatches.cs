using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;
using Engine.Assets;
using Remendo.Core;
using Startup;

namespace UpdateServer;

/// <summary>Checks the method patches among a packed game's resources, each of which only fits the code of one build.</summary>
internal static class PublishedPatches
{
    private const string Folder = "remendo/", List = "patches.txt";

    /// <summary>
    /// Returns an error message if the game no longer contains method patches that players have, or null. Players would keep them: only an empty
    /// patch list revokes them.
    /// </summary>
    /// <param name="changes">The changed bundles; null before the first publishing.</param>
    public static string? FindUnrevokedPatches(FileRecords? changes) => changes?.TryGetValue($"{Folder}{List}.bundle", out var list) == true && list.Digest.Length == 0
        ? "Players have method patches that the game no longer contains, and would keep them. An empty game/Remendo/Patches.txt revokes them."
        : null;

    /// <summary>Returns an error message if clients would reject a method patch, or null.</summary>
    /// <param name="game">The folder of the packed game.</param>
    /// <param name="program">The folder of the built program.</param>
    public static string? FindProblem(string game, string program)
    {
        foreach (string assembly in (Read(game, List)?.Text ?? "").Split('\n', StringSplitOptions.TrimEntries))
        {
            if (Read(game, $"{assembly}.patch.bytes") is not { } patch) continue;
            if (!PublishedList.TryOpen(patch.Bytes, out byte[] content)) return $"The method patch of {assembly} was not signed with this key. Create it again.";
            if (IsForeign(content, program, assembly))
                return $"The method patch of {assembly} is for other code than that in {program}. Publish it with the released program, or remove it from the game.";
        }

        return null;
    }

    private static bool IsForeign(byte[] patch, string program, string assembly)
    {
        string map = Patch.Read(new MemoryStream(patch)).IdMap.Split(',')[0].Split('.')[^1], file = Path.Combine(program, "client", $"{assembly}.dll");
        if (!File.Exists(file)) return true;
        using var code = new PEReader(File.OpenRead(file));
        var names = code.GetMetadataReader();
        return !names.TypeDefinitions.Select(type => names.GetTypeDefinition(type)).Any(type => names.StringComparer.Equals(type.Name, map));
    }

    private static TextAsset? Read(string game, string name)
    {
        string bundle = Path.Combine(game, "bundles", Folder, $"{name}.bundle".ToLowerInvariant());
        return File.Exists(bundle) ? AssetStore.OpenBundle(bundle)?.Load<TextAsset>(Path.GetFileNameWithoutExtension(name).ToLowerInvariant()) : null;
    }
}
