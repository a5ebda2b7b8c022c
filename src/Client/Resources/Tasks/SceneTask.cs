using System.Collections;
using Engine.Assets;

namespace Framework;

/// <summary>Loads a scene out of its bundle. The bundle stays open until the request is disposed of.</summary>
public class SceneTask : BaseTask
{
    /// <summary>Those whose scenes have not begun to load, in the order in which they were asked for.</summary>
    private static readonly List<SceneTask> waiting = [];

    /// <summary>0 puts the scene in the place of the open ones, 1 beside them.</summary>
    public int mode;

    public BaseRequest? bundleRequest;

    private Operation<Scene>? asyncOperation;

    /// <summary>The scene, from the moment in which it appears.</summary>
    public Scene? scene { get; private set; }

    public static SceneTask Create(string path, int mode) => new() { path = path, mode = mode };

    public override float progress =>
        isDone ? 1
        : asyncOperation is not null ? 0.5f + (0.5f * asyncOperation.Progress)
        : 0.5f * (bundleRequest?.progress ?? 0);

    /// <summary>Those whose scenes have to begin before this one, since one of the two replaces the other.</summary>
    private IEnumerable<SceneTask> EarlierOnes => waiting.TakeWhile(other => other != this).Where(other => mode == 0 || other.mode == 0);

    protected string SceneName => Path.GetFileNameWithoutExtension(path);

    /// <summary>Takes over a scene that is loading already.</summary>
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
                while (!IsUrgent && !bundleRequest.isError && EarlierOnes.Any()) yield return null;
                if (IsUrgent)
                    foreach (var earlier in EarlierOnes.ToArray()) earlier.WaitForLoad();
            }
            finally
            {
                waiting.Remove(this);
            }

            if (bundleRequest.isError)
            {
                EndWith(bundleRequest.error);
                yield break;
            }

            asyncOperation = SceneLoader.LoadAsync(SceneName, added: mode != 0);
        }

        Retain();
        yield return asyncOperation;
        Release();
        if (asyncOperation is not { } loading) yield break;
        if (loading.Error is { } problem)
        {
            EndWith(problem);
            yield break;
        }

        scene = loading.Result;
        var after = OnLoadSceneAsync();
        while (after.MoveNext()) yield return after.Current;
        asyncOperation = null;
        if (!HasEnded) SetDone(null);
    }

    /// <summary>What is left to do when the scene is there, before the load counts as done.</summary>
    public virtual IEnumerator OnLoadSceneAsync()
    {
        yield return null;
    }

    public override void Release()
    {
        base.Release();

        // Only the load itself still holds the task: nobody wants the scene any more, so it must not appear.
        if (refCount != 1 || asyncOperation is not { IsDone: false } loading) return;
        loading.Cancel();
        base.Release();
    }

    public override void Destroy()
    {
        base.Destroy();
        waiting.Remove(this);

        // It has come, but those who wanted it gave up before it was ready.
        if (!HasEnded && asyncOperation?.Result is { IsLoaded: true } unwanted) Scenes.Destroy(unwanted);
        CloseBundle();
        asyncOperation = null;
    }

    private void EndWith(string problem)
    {
        asyncOperation = null;
        CloseBundle();
        SetError(problem);
    }

    private void CloseBundle()
    {
        bundleRequest?.Dispose();
        bundleRequest = null;
    }
}
