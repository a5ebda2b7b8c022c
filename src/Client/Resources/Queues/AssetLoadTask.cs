using Framework;
using KX.Core;
using KX.Manager;
using KX.Utility;

namespace KX.Game;

/// <summary>A queued task that loads one asset.</summary>
public class AssetLoadTask : ITaskBody
{
    /// <summary>
    /// The object whose destruction releases the asset. If null, the <see cref="AssetLoader"/> of the task releases it. Without either, it stays
    /// loaded.
    /// </summary>
    protected readonly GameObject? owner;

    private readonly AssetLoader? loader;

    public AssetLoadTask()
    {
    }

    public AssetLoadTask(string bundlePath, GameObject? owner)
    {
        this.bundlePath = bundlePath;
        this.owner = owner;
    }

    public AssetLoadTask(string bundlePath, AssetLoader loader)
    {
        this.bundlePath = bundlePath;
        this.loader = loader;
    }

    public virtual string bundlePath { get; set; } = "";

    /// <summary>The asset; null while it is loading, and when there is no such asset.</summary>
    public EngineObject? asset { get; set; }

    public BaseRequest? request { get; private set; }

    public void Run()
    {
        if (loader)
        {
            request = loader.LoadAsync(bundlePath, typeof(EngineObject), ResourceManager.DefaultCacheTime);
            return;
        }

        request = Facade.GetManager<ResourcesManager>().LoadAssetAsync(bundlePath);
        DisposeOnDestroy.Add(owner, request);
    }

    public bool Update()
    {
        if (request is not { isDone: true }) return false;
        asset = request.asset;
        return true;
    }

    public virtual void Destroy() => asset = null;
}
