namespace Engine.Assets;

/// <summary>Loads and unloads the scenes that open bundles hold, by name.</summary>
public static class SceneLoader
{
    /// <summary>Whether an open bundle holds the scene.</summary>
    public static bool CanLoad(string name) => Find(name) is not null;

    /// <summary>Loads a scene at once. Null when no open bundle holds it.</summary>
    /// <param name="added">Leave the loaded scenes where they are, or replace them all.</param>
    public static Scene? Load(string name, bool added = false)
    {
        var loading = LoadAsync(name, added);
        loading.Finish();
        return loading.Result;
    }

    /// <summary>Loads a scene while the game goes on. Its own frames begin when all of it is awake, and the operation ends.</summary>
    public static Operation<Scene> LoadAsync(string name, bool added = false) => new SceneOperation(name, Find(name), added);

    /// <summary>Unloads a scene with the next frame. Null when none of that name is loaded.</summary>
    public static Operation? UnloadAsync(string name) => Scenes.Get(name) is { } scene ? new SceneUnloadOperation(scene) : null;

    private static AssetEntry? Find(string name)
    {
        foreach (var bundle in AssetStore.OpenBundles)
            if (bundle.FindScene(name) is { } found) return found;
        return null;
    }
}
