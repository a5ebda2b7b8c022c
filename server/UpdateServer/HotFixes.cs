using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;
using Engine.Assets;
using Remendo.Core;

namespace UpdateServer;

/// <summary>The patches among a packed game's resources. Each is for the code of one build.</summary>
internal static class HotFixes
{
    /// <summary>Gives an assembly whose patch is for other code than that of a program, or null.</summary>
    public static string? FindForeign(string game, string program) =>
        Read(game, "patches.txt") is { } list ? Array.Find(list.Text.Split('\n'), assembly => IsForeign(game, program, assembly.Trim())) : null;

    private static bool IsForeign(string game, string program, string assembly)
    {
        if (Read(game, $"{assembly}.patch.bytes") is not { } patch) return false;
        string map = Patch.Read(new MemoryStream(patch.Bytes)).IdMap.Split(',')[0].Split('.')[^1], file = Path.Combine(program, "client", $"{assembly}.dll");
        if (!File.Exists(file)) return true;
        using var code = new PEReader(File.OpenRead(file));
        var names = code.GetMetadataReader();
        return !names.TypeDefinitions.Select(type => names.GetTypeDefinition(type)).Any(type => names.StringComparer.Equals(type.Name, map));
    }

    private static TextAsset? Read(string game, string name)
    {
        string bundle = Path.Combine(game, "bundles/remendo", $"{name}.bundle".ToLowerInvariant());
        return File.Exists(bundle) ? AssetStore.OpenBundle(bundle)?.Load<TextAsset>(Path.GetFileNameWithoutExtension(name).ToLowerInvariant()) : null;
    }
}
