using System.Text.Json;
using System.Text.Json.Nodes;
using Engine.Assets;

namespace UpdateServer;

/// <summary>Divides the bundles into the package, sub-packages and content for developers, as described in "packages.json".</summary>
public sealed class PackagePlan
{
    /// <summary>The name prefixes of the bundles in each sub-package. Sub-packages are downloaded during play.</summary>
    public string[][] Later { get; init; } = [];

    /// <summary>The name prefixes of bundles and scripts that only developers get.</summary>
    public string[] Makers { get; init; } = [];

    public static PackagePlan Read(string game)
    {
        string file = Path.Combine(game, "packages.json");
        if (!File.Exists(file)) return new PackagePlan();
        return Site.ParseFile(file, static text => JsonNode.Parse(text, documentOptions: RelaxedJson.Form).Deserialize<PackagePlan>(JsonSerializerOptions.Web)!);
    }

    /// <summary>Throws an <see cref="ArgumentException"/> if a bundle for players depends on one for developers.</summary>
    /// <param name="game">The folder of the packed game.</param>
    public void Check(string game)
    {
        if (AssetStore.OpenBundle(Path.Combine(game, "bundles/bundles"))?.Load<BundleManifest>("assetbundlemanifest") is not { } manifest) return;
        foreach (string bundle in manifest.BundleNames.Where(IsForPlayers))
            if (Array.Find(manifest.DependenciesOf(bundle), needed => !IsForPlayers(needed)) is { } lacking)
                throw new ArgumentException($"{bundle} needs {lacking}, which packages.json reserves for developers.");
    }

    public bool IsForPlayers(string name) => !IsAmong(Makers, name);

    /// <summary>Returns the number of a bundle's sub-package, from 1, or 0 if it is in none.</summary>
    public int SubPackageOf(string name) => Array.FindIndex(Later, group => IsAmong(group, name)) + 1;

    private static bool IsAmong(string[] beginnings, string name) => Array.Exists(beginnings, beginning => name.StartsWith(beginning, StringComparison.OrdinalIgnoreCase));
}
