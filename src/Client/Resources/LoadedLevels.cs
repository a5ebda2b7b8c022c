using Engine.Assets;
using Framework;

namespace KX.Manager;

/// <summary>Tracks the levels that are loaded or loading, and holds the assets of each until its scene is unloaded.</summary>
internal sealed class LoadedLevels
{
    private readonly List<BaseRequest> coming = [];

    /// <summary>The requests of loaded levels, and others that are held as long as a scene is loaded.</summary>
    private readonly List<(BaseRequest Request, Scene Scene)> kept = [];

    /// <summary>Registers a level that has begun to load.</summary>
    public void Add(BaseRequest level)
    {
        coming.RemoveAll(static other => other.disposed);
        coming.Add(level);
        level.AddAction(() => Arrive(level));
    }

    /// <summary>Holds a request until a scene is unloaded. Without a loaded scene, it is released at the next level change.</summary>
    public void Keep(BaseRequest request, Scene scene) => kept.Add((request, scene));

    /// <summary>Unloads a level, or cancels its load.</summary>
    public void Unload(string path, string sceneName)
    {
        foreach (var level in coming.FindAll(level => level.path == path && SceneOf(level) is null)) level.Dispose();
        if (SceneLoader.UnloadAsync(sceneName) is { } unloading) unloading.Completed += _ => Tidy();
    }

    public void Clear()
    {
        foreach (var level in coming) level.Dispose();
        foreach (var (request, _) in kept) request.Dispose();
        coming.Clear();
        kept.Clear();
    }

    /// <summary>Releases the old levels only after the new one is loaded, so that shared assets are not loaded again.</summary>
    private void Arrive(BaseRequest level)
    {
        coming.Remove(level);
        if (SceneOf(level) is not { } scene) return;
        Keep(level, scene);
        Tidy();
    }

    private void Tidy()
    {
        foreach (var (request, scene) in kept)
            if (!scene.IsLoaded || scene == Scenes.Lasting) request.Dispose();
        kept.RemoveAll(static entry => entry.Request.disposed);
    }

    private static Scene? SceneOf(BaseRequest level) => (level.task as SceneTask)?.scene;
}
