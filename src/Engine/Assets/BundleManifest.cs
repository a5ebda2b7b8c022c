namespace Engine.Assets;

/// <summary>Lists all bundles of the game, and which others each of them needs to be open.</summary>
[Exposed]
public sealed class BundleManifest(Dictionary<string, string[]> dependencies) : EngineObject
{
    public IReadOnlyCollection<string> BundleNames => dependencies.Keys;

    /// <summary>The bundles that a bundle refers to itself; none for an unknown one.</summary>
    public string[] DependenciesOf(string bundle) => dependencies.GetValueOrDefault(bundle) ?? [];
}

internal sealed class BundleManifestKind : AssetKind<BundleManifest>
{
    public override string Name => "manifest";

    protected override BundleManifest Decode(AssetData data)
    {
        var dependencies = new Dictionary<string, string[]>(StringComparer.OrdinalIgnoreCase);
        for (int left = data.Reader.ReadLength(); left > 0; left--)
        {
            string bundle = data.Reader.ReadText();
            string[] needed = new string[data.Reader.ReadLength()];
            for (int i = 0; i < needed.Length; i++) needed[i] = data.Reader.ReadText();
            dependencies[bundle] = needed;
        }

        return new BundleManifest(dependencies);
    }
}
