using Engine.Assets;
using Engine.Graphics;
using KX.Core;

namespace KX.Manager;

/// <summary>Loads what the game shows: assets, bundles and levels.</summary>
[Exposed]
public class ResourcesManager : View
{
    private BundleManifest? manifest;

    /// <summary>Knows the names and places of bundles.</summary>
    [Exposed] public IResourcesManagerHandler handler { get; set; } = null!;

    private static string BundleFolder => Path.Combine(Folders.Packaged, "bundles");

    /// <summary>Takes up the list of bundles, which is right once everything is up to date.</summary>
    public void InitResourcesManager() =>
        manifest = AssetStore.OpenBundle(Path.Combine(BundleFolder, "bundles"))?.Load<BundleManifest>("assetbundlemanifest");

    /// <summary>Goes to another level, or adds it to those that are there.</summary>
    [Exposed]
    public void LoadLevel(string levelName, bool additive = false)
    {
        Open($"level/{levelName}/{levelName}.scene.bundle".ToLowerInvariant());
        SceneLoader.LoadAsync(levelName, additive);
    }

    /// <summary>All lists of shaders in a bundle.</summary>
    public ShaderVariants[] LoadSVC(string shaderBundleName)
    {
        var lists = new List<ShaderVariants>();
        Open(shaderBundleName)?.LoadAll(lists);
        return [.. lists];
    }

    /// <summary>Opens a bundle with all that it needs.</summary>
    private Bundle? Open(string name)
    {
        if (AssetStore.FindBundle(name) is { } open) return open;
        var bundle = AssetStore.OpenBundle(Path.Combine(BundleFolder, name));
        foreach (string needed in manifest.OrNull()?.DependenciesOf(name) ?? []) Open(needed);
        return bundle;
    }
}
