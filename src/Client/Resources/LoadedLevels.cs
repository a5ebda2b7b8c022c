using Engine.Assets;
using Framework;

namespace KX.Manager;

/// <summary>Knows which levels are there or on their way, and keeps what each needs until its scene has gone.</summary>
internal sealed class LoadedLevels
{
    private readonly List<BaseRequest> coming = [];

    /// <summary>The levels that are there, and what else was loaded for the sake of a scene.</summary>
    private readonly List<(BaseRequest Request, Scene Scene)> kept = [];

    /// <summary>Takes up a level that has begun to load.</summary>
    public void Add(BaseRequest level)
    {
        coming.RemoveAll(static other => other.disposed);
        coming.Add(level);
        level.AddAction(() => Arrive(level));
    }

    /// <summary>Keeps something as long as a scene. What was loaded while there was none goes with the next change.</summary>
    public void Keep(BaseRequest request, Scene scene) => kept.Add((request, scene));

    /// <summary>Takes a level away. One that is still on its way will not appear any more.</summary>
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

    /// <summary>What the old levels needed goes only now that the new one is there, since that may need the same.</summary>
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
