namespace Engine.Assets;

/// <summary>Lists all bundles of the game, and which others each of them needs to be open.</summary>
[Exposed]
public sealed class BundleManifest(Dictionary<string, string[]> dependencies) : EngineObject
{
    public IReadOnlyCollection<string> BundleNames => dependencies.Keys;

    /// <summary>The bundles that a bundle refers to itself; none for an unknown one.</summary>
    public string[] DependenciesOf(string bundle) => dependencies.GetValueOrDefault(bundle) ?? [];
}
