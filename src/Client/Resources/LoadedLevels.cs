using Engine.Assets;
using Framework;

namespace KX.Manager;

/// <summary>Tracks the levels that are loaded or loading, and holds the assets of each until its scene is unloaded.</summary>
internal sealed class LoadedLevels
{
    private readonly List<BaseRequest> loading = [];

    /// <summary>The requests to dispose of when their scene is unloaded: those of loaded levels, and others from <see cref="Keep"/>.</summary>
    private readonly List<(BaseRequest Request, Scene Scene)> held = [];

    /// <summary>Registers a level that has begun to load.</summary>
    public void Add(BaseRequest level)
    {
        loading.RemoveAll(static other => other.disposed);
        loading.Add(level);
        level.AddAction(() => OnLoaded(level));
    }

    /// <summary>Holds a request until a scene is unloaded or, for <see cref="Scenes.Lasting"/>, until the next level is loaded or unloaded.</summary>
    public void Keep(BaseRequest request, Scene scene) => held.Add((request, scene));

    /// <summary>Unloads the loaded scene of a level, and cancels its loads.</summary>
    /// <param name="path">The path of the level's bundle.</param>
    public void Unload(string path, string sceneName)
    {
        foreach (var level in loading.FindAll(level => level.path == path && SceneOf(level) is null)) level.Dispose();
        if (SceneLoader.UnloadAsync(sceneName) is { } unloading) unloading.Completed += _ => ReleaseUnloaded();
    }

    public void Clear()
    {
        foreach (var level in loading) level.Dispose();
        foreach (var (request, _) in held) request.Dispose();
        loading.Clear();
        held.Clear();
    }

    /// <summary>
    /// Keeps a loaded level in memory, then releases the levels that it replaced. In this order, assets that both levels use stay loaded.
    /// </summary>
    private void OnLoaded(BaseRequest level)
    {
        loading.Remove(level);
        if (SceneOf(level) is not { } scene) return;
        Keep(level, scene);
        ReleaseUnloaded();
    }

    private void ReleaseUnloaded()
    {
        foreach (var (request, scene) in held)
            if (!scene.IsLoaded || scene == Scenes.Lasting) request.Dispose();
        held.RemoveAll(static entry => entry.Request.disposed);
    }

    private static Scene? SceneOf(BaseRequest level) => (level.task as SceneTask)?.scene;
}
