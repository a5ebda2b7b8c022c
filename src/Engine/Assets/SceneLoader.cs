namespace Engine.Assets;

/// <summary>Loads and unloads scenes from open bundles by name.</summary>
public static class SceneLoader
{
    /// <summary>Whether an open bundle contains the scene.</summary>
    public static bool CanLoad(string name) => Find(name) is not null;

    /// <summary>Loads a scene synchronously. Returns null if no open bundle contains it, or if it can't be loaded.</summary>
    /// <param name="added">Whether the scene is added to the loaded ones, or replaces them all.</param>
    public static Scene? Load(string name, bool added = false)
    {
        var loading = LoadAsync(name, added);
        loading.Finish();
        return loading.Result;
    }

    /// <summary>
    /// Loads a scene asynchronously. The operation completes, and the scene's frame hooks begin, when all its objects are active. Its result is null
    /// if the scene can't be loaded.
    /// </summary>
    /// <param name="added">Whether the scene is added to the loaded ones, or replaces them all.</param>
    public static Operation<Scene> LoadAsync(string name, bool added = false) => new SceneOperation(name, Find(name), added);

    /// <summary>Unloads a scene asynchronously, in the next frame at the earliest. Returns null when none of that name is loaded.</summary>
    public static Operation? UnloadAsync(string name) => Scenes.Get(name) is { } scene ? new SceneUnloadOperation(scene) : null;

    private static AssetEntry? Find(string name)
    {
        foreach (var bundle in AssetStore.OpenBundles)
            if (bundle.FindScene(name) is { } found) return found;
        return null;
    }
}
