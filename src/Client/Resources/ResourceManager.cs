using Engine.Assets;

namespace Framework;

/// <summary>Loads assets by their paths, out of the bundles that are open.</summary>
[Exposed]
public static class ResourceManager
{
    [Exposed]
    public static BaseRequest LoadAsset(string path, Type type)
    {
        foreach (var bundle in AssetStore.OpenBundles)
            if (bundle.Load(path, type) is { } asset) return new BaseRequest(asset);
        return new BaseRequest(null);
    }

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
