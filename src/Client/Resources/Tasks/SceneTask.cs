using System.Collections;
using Engine.Assets;

namespace Framework;

/// <summary>A task that loads a scene from its bundle. Disposing of the request closes the bundle, but doesn't unload a loaded scene.</summary>
public class SceneTask : BaseTask
{
    /// <summary>The tasks whose scenes have not begun to load, in the order of their requests.</summary>
    private static readonly List<SceneTask> waiting = [];

    /// <summary>0 replaces the open scenes, 1 adds the scene to them.</summary>
    public int mode;

    public BaseRequest? bundleRequest;

    private Operation<Scene>? asyncOperation;

    /// <summary>The scene; null until it is loaded.</summary>
    public Scene? scene { get; private set; }

    public static SceneTask Create(string path, int mode) => new() { path = path, mode = mode };

    public override float progress =>
        isDone ? 1
        : asyncOperation is not null ? 0.5f + (0.5f * asyncOperation.Progress)
        : 0.5f * (bundleRequest?.progress ?? 0);

    /// <summary>
    /// The earlier tasks whose scenes must begin to load before this one: all if this task replaces the open scenes, otherwise those that do.
    /// </summary>
    private IEnumerable<SceneTask> EarlierTasks => waiting.TakeWhile(other => other != this).Where(other => mode == 0 || other.mode == 0);

    protected string SceneName => Path.GetFileNameWithoutExtension(path);

    /// <summary>Makes the task wait for a scene load that other code has begun.</summary>
    internal void Follow(Operation<Scene> loading)
    {
        asyncOperation = loading;
        Load(async: true);
    }

    public override IEnumerator LoadAsync()
    {
        if (asyncOperation is null)
        {
            waiting.Add(this);
            try
            {
                bundleRequest = IsUrgent ? ResourceManager.LoadBundle(path) : ResourceManager.LoadBundleAsync(path);
                yield return bundleRequest;
                while (!IsUrgent && !bundleRequest.isError && EarlierTasks.Any()) yield return null;
                if (IsUrgent)
                    foreach (var earlier in EarlierTasks.ToArray()) earlier.WaitForLoad();
            }
            finally
            {
                waiting.Remove(this);
            }

            if (bundleRequest.isError)
            {
                FailWith(bundleRequest.error);
                yield break;
            }

            asyncOperation = SceneLoader.LoadAsync(SceneName, added: mode != 0);
        }

        Retain();
        yield return asyncOperation;
        Release();
        if (asyncOperation is not { } loading) yield break;
        if (loading.Error is { } error)
        {
            FailWith(error);
            yield break;
        }

        scene = loading.Result;
        var after = OnLoadSceneAsync();
        while (after.MoveNext()) yield return after.Current;
        asyncOperation = null;
        if (!HasEnded) SetDone(null);
    }

    /// <summary>Runs the remaining steps between the load of the scene and the end of the task. By default it waits for a frame.</summary>
    public virtual IEnumerator OnLoadSceneAsync()
    {
        yield return null;
    }

    public override void Release()
    {
        base.Release();

        // Only the load itself still holds the task: the scene is no longer wanted, so it must not appear.
        if (refCount != 1 || asyncOperation is not { IsDone: false } loading) return;
        loading.Cancel();
        base.Release();
    }

    public override void Destroy()
    {
        base.Destroy();
        waiting.Remove(this);

        // The scene was loaded, but all requests were disposed of before the task was done.
        if (!HasEnded && asyncOperation?.Result is { IsLoaded: true } unwanted) Scenes.Destroy(unwanted);
        CloseBundle();
        asyncOperation = null;
    }

    private void FailWith(string error)
    {
        asyncOperation = null;
        CloseBundle();
        SetError(error);
    }

    private void CloseBundle()
    {
        bundleRequest?.Dispose();
        bundleRequest = null;
    }
}
