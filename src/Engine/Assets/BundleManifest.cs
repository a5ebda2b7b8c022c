namespace Engine.Assets;

/// <summary>All bundles of the game except the built-in one, with their dependencies.</summary>
[Exposed]
public sealed class BundleManifest(Dictionary<string, string[]> dependencies) : EngineObject
{
    public IReadOnlyCollection<string> BundleNames => dependencies.Keys;

    /// <summary>Returns the direct dependencies of a bundle; none for an unknown one.</summary>
    public string[] DependenciesOf(string bundle) => dependencies.GetValueOrDefault(bundle) ?? [];
}
