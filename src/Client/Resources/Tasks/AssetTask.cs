using System.Collections;
using Engine.Assets;

namespace Framework;

/// <summary>Loads one asset out of its bundle.</summary>
public class AssetTask : BaseTask
{
    /// <summary>What the asset was asked for as.</summary>
    public Type type = typeof(EngineObject);

    /// <summary>Seconds that it is kept after its last use.</summary>
    public float cacheTime;

    public BaseRequest? bundleRequest;

    /// <summary>Game time at which the last one who used it let go.</summary>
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

        // Nobody may drop the task while its bundle works for it.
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
