using Engine.Assets;

namespace Framework;

/// <summary>Loads assets by their paths, and opens the bundles that hold them.</summary>
[Exposed]
public static class ResourceManager
{
    private static BundleManifest? manifest;

    private static string BundleFolder => Path.Combine(Folders.Packaged, "bundles");

    /// <summary>Learns which bundles need which others.</summary>
    public static void ReadManifest() =>
        manifest = AssetStore.OpenBundle(Path.Combine(BundleFolder, "bundles"))?.Load<BundleManifest>("assetbundlemanifest");

    /// <summary>Opens a bundle with all that it needs.</summary>
    public static Bundle? OpenBundle(string name)
    {
        name = name.ToLowerInvariant();
        if (AssetStore.FindBundle(name) is { } open) return open;
        var bundle = AssetStore.OpenBundle(Path.Combine(BundleFolder, name));
        foreach (string needed in manifest.OrNull()?.DependenciesOf(name) ?? []) OpenBundle(needed);
        return bundle;
    }

    /// <summary>Loads an asset out of the bundle that is named after its path.</summary>
    [Exposed]
    public static BaseRequest LoadAsset(string path, Type type) =>
        new(OpenBundle($"{path}.bundle")?.Load(Path.GetFileNameWithoutExtension(path), type));

    /// <summary>Copies a template. Null, and a line in the log, when there is none.</summary>
    [Exposed]
    public static GameObject? Instantiate(string path, Transform? parent = null, bool worldPositionStays = true)
    {
        if (LoadAsset(path, typeof(GameObject)).res is GameObject template) return GameObject.Instantiate(template, parent, worldPositionStays);
        Log.Error($"There is no template {path} to copy.");
        return null;
    }

    /// <summary>Frees the assets that nobody uses any more.</summary>
    [Exposed] public static void ClearMemory() => AssetStore.UnloadUnused();
}
