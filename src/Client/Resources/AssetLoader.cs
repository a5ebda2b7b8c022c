using System.Collections;

namespace Framework;

/// <summary>Keeps one loaded asset for its object, and exchanges it when another one is asked for.</summary>
public class AssetLoader : Behaviour
{
    /// <summary>Gets every newly loaded asset; null when there is no such asset.</summary>
    public Action<EngineObject?>? loadCallback;

    private BaseRequest? request;
    private BaseRequest? loadingRequest;

    /// <summary>Where the asset lies that is there; empty without one.</summary>
    private protected string path => request?.path ?? "";

    public AssetLoader()
    {
    }

    public AssetLoader(Action<EngineObject?> loadCallback) => this.loadCallback = loadCallback;

    /// <summary>Loads an asset within the call.</summary>
    public void Load(string path, Type type, float cacheTime)
    {
        if (loadingRequest?.path == path) return;
        StopLoad();
        if (request?.path == path) return;
        Show(ResourceManager.LoadAsset(path, type, cacheTime));
    }

    /// <summary>Loads an asset while the game goes on. The last one stays until then.</summary>
    public BaseRequest LoadAsync(string path, Type type, float cacheTime)
    {
        if (loadingRequest?.path == path) return loadingRequest;
        StopLoad();
        if (request?.path == path) return request;
        var loading = loadingRequest = ResourceManager.LoadAssetAsync(path, type, cacheTime);
        ResourceManager.StartCoroutine(Wait());
        return loading;

        IEnumerator Wait()
        {
            yield return loading;
            if (loadingRequest != loading) yield break;
            loadingRequest = null;
            Show(loading);
        }
    }

    /// <summary>Keeps an asset that the object shows already.</summary>
    private protected void Hold(string path, Type type) => request ??= ResourceManager.LoadAsset(path, type, 0);

    public void StopLoad()
    {
        loadingRequest?.Dispose();
        loadingRequest = null;
    }

    public void Unload()
    {
        request?.Dispose();
        request = null;
    }

    protected override void Release()
    {
        StopLoad();
        Unload();
    }

    /// <summary>The new asset is shown before the old one may go. Where nobody hears that there is none, the old one stays in use.</summary>
    private void Show(BaseRequest loaded)
    {
        if (loadCallback is null && !loaded.asset)
        {
            loaded.Dispose();
            return;
        }

        var old = request;
        request = loaded;
        loadCallback?.Invoke(loaded.asset);
        old?.Dispose();
    }
}
