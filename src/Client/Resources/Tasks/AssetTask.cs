using System.Collections;
using Engine.Assets;

namespace Framework;

/// <summary>A task that loads one asset from its bundle.</summary>
public class AssetTask : BaseTask
{
    /// <summary>The requested type of the asset.</summary>
    public Type type = typeof(EngineObject);

    /// <summary>Seconds to keep the asset after its last use.</summary>
    public float cacheTime;

    public BaseRequest? bundleRequest;

    /// <summary>The game time at which the last request for the asset was disposed of.</summary>
    public double lastUseTime;

    private Operation<EngineObject>? assetRequest;

    internal override bool IsCached => Time.GameTime <= lastUseTime + cacheTime;

    public static AssetTask Create(string path, Type type) => new() { path = path, type = type };

    public override float progress =>
        isDone ? 1
        : assetRequest is not null ? 0.2f + (0.8f * assetRequest.Progress)
        : 0.2f * (bundleRequest?.progress ?? 0);

    public void SetCache(float cacheTime) => this.cacheTime = MathF.Max(this.cacheTime, cacheTime);

    public override IEnumerator LoadAsync()
    {
        string bundleName = BundleManager.FindBundle(path, out string assetName);
        if (bundleName.Length == 0)
        {
            SetError("file not exist");
            yield break;
        }

        bundleRequest = BundleManager.Load(bundleName, async: !IsUrgent);
        yield return bundleRequest;
        if (bundleRequest.res is not Bundle bundle)
        {
            SetError(bundleRequest.error);
            yield break;
        }

        // Keeps the task alive while the bundle loads the asset.
        Retain();
        assetRequest = bundle.LoadAsync(assetName, type);
        yield return assetRequest;
        Release();
        if (assetRequest is { } finished) SetAsset(finished.Result);
    }

    public override void Release()
    {
        base.Release();
        if (refCount == 1) lastUseTime = Time.GameTime;
    }

    public override void Destroy()
    {
        base.Destroy();
        bundleRequest?.Dispose();
        bundleRequest = null;
        assetRequest = null;
    }

    private void SetAsset(EngineObject? asset)
    {
        assetRequest = null;
        if (asset) SetDone(asset);
        else SetError("asset not exist");
    }
}
