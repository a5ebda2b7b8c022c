using System.Text.Json;
using System.Text.Json.Nodes;
using Engine.Assets;

namespace UpdateServer;

/// <summary>Says what players get when: "packages.json" of a packed game.</summary>
public sealed class PackagePlan
{
    /// <summary>The beginnings of the names in each sub-package.</summary>
    public string[][] Later { get; init; } = [];

    /// <summary>The beginnings of what only makers use.</summary>
    public string[] Makers { get; init; } = [];

    public static PackagePlan Read(string game)
    {
        string file = Path.Combine(game, "packages.json");
        if (!File.Exists(file)) return new PackagePlan();
        return Site.ReadWritten(file, static text => JsonNode.Parse(text, documentOptions: HandwrittenJson.Form).Deserialize<PackagePlan>(JsonSerializerOptions.Web)!);
    }

    /// <summary>Throws an <see cref="ArgumentException"/> when players get something that needs what only makers have.</summary>
    public void Check(string game)
    {
        if (AssetStore.OpenBundle(Path.Combine(game, "bundles/bundles"))?.Load<BundleManifest>("assetbundlemanifest") is not { } manifest) return;
        foreach (string bundle in manifest.BundleNames.Where(IsForPlayers))
            if (Array.Find(manifest.DependenciesOf(bundle), needed => !IsForPlayers(needed)) is { } lacking)
                throw new ArgumentException($"{bundle} needs {lacking}, which packages.json keeps for makers.");
    }

    public bool IsForPlayers(string name) => !IsAmong(Makers, name);

    /// <summary>The sub-package that a bundle comes with, from 1; 0 for the package itself.</summary>
    public int GroupOf(string name) => Array.FindIndex(Later, group => IsAmong(group, name)) + 1;

    private static bool IsAmong(string[] beginnings, string name) => Array.Exists(beginnings, beginning => name.StartsWith(beginning, StringComparison.OrdinalIgnoreCase));
}
