using System.Collections;

namespace Framework;

/// <summary>Loads an asset for the object that it is attached to, and replaces it when another path is requested.</summary>
public class AssetLoader : Behaviour
{
    /// <summary>Called with every newly loaded asset, or with null when there is no such asset.</summary>
    public Action<EngineObject?>? loadCallback;

    private BaseRequest? request;
    private BaseRequest? loadingRequest;

    /// <summary>The path of the loaded asset, not of one that is still loading; empty without one.</summary>
    private protected string path => request?.path ?? "";

    public AssetLoader()
    {
    }

    public AssetLoader(Action<EngineObject?> loadCallback) => this.loadCallback = loadCallback;

    /// <summary>Loads an asset synchronously, unless it is the current one or is being loaded asynchronously. Cancels any other load.</summary>
    /// <param name="cacheTime">Seconds to keep the asset after its last use; -1 for the default.</param>
    public void Load(string path, Type type, float cacheTime)
    {
        if (loadingRequest?.path == path) return;
        StopLoad();
        if (request?.path == path) return;
        Show(ResourceManager.LoadAsset(path, type, cacheTime));
    }

    /// <summary>Loads an asset asynchronously, and keeps the current one until then. Cancels any other load of this loader.</summary>
    /// <param name="cacheTime">Seconds to keep the asset after its last use; -1 for the default.</param>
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

    /// <summary>
    /// Takes over an asset that the object already shows, as if the loader had loaded it. Does nothing if the loader already has an asset.
    /// </summary>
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

    /// <summary>Passes a new asset to the callback, then releases the old one. Without a callback, a failed load keeps the old one.</summary>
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
