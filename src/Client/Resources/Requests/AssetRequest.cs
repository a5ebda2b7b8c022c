/*
 * Loads one asset in two stages: it waits until a bundle request has succeeded, then runs a load
 * operation on the opened bundle. Start registers the request with the AsyncRequestManager, whose
 * updates drive OnUpdate, and HasBundle decides which of the two stages runs. The methods of both
 * stages are virtual, so a subclass can replace what is loaded and keep the wait for the bundle.
 * Disposing of this request doesn't dispose of the bundle request.
 */
using Engine.Assets;
using KX.Core;

namespace KX.Manager;

/// <summary>A script's request to load one asset from a bundle.</summary>
[Exposed]
public class AssetRequest : AsyncRequest
{
    /// <summary>The asset's name; empty for the first one in the bundle.</summary>
    protected readonly string _assetName;

    [Exposed]
    public AssetRequest(BundleRequest? bundleRequest, string assetName) : this(bundleRequest, typeof(EngineObject), assetName)
    {
    }

    [Exposed]
    public AssetRequest(BundleRequest? bundleRequest, Type type, string assetName)
    {
        this.bundleRequest = bundleRequest;
        this.type = type;
        _assetName = assetName;
        // Unless the bundle still has to be started, the request counts as running at once. Start
        // then only registers it and skips OnStart, which needs a bundle request.
        if (bundleRequest is not { state: BundleRequest.RequestState.NotStart }) Begin();
    }

    [Exposed]
    public enum RequestState
    {
        None = 0,
        NotStart = 1,

        /// <summary>The bundle is loading, not yet the asset.</summary>
        LoadingAsset = 2,

        /// <summary>The bundle is loaded, the asset is loading.</summary>
        ProcessingAsset = 3,
        Success = 4,
        Error = 5,
    }

    [Exposed] public BundleRequest? bundleRequest { get; }

    [Exposed] public Operation<EngineObject>? assetBundleRequest { get; private set; }

    [Exposed] public EngineObject? asset { get; private set; }

    /// <summary>
    /// HasBundle splits Loading in two, so the numbers differ from those of Stage (Success is 4
    /// here, 3 there) and a cast would give wrong states.
    /// </summary>
    [Exposed]
    public RequestState state => CurrentStage switch
    {
        Stage.NotStart => RequestState.NotStart,
        Stage.Loading => HasBundle ? RequestState.ProcessingAsset : RequestState.LoadingAsset,
        Stage.Success => RequestState.Success,
        Stage.Error => RequestState.Error,
        _ => RequestState.None,
    };

    [Exposed] public Type type { get; }

    /// <summary>
    /// The bundle counts for 0.6 and the asset for 0.3: a half-loaded asset gives 0.6 + 0.3 * 0.5 =
    /// 0.75. A request that has ended, even by failure, gives 1.
    /// </summary>
    public override float progress => state switch
    {
        RequestState.NotStart => 0,
        RequestState.LoadingAsset => 0.6f * (bundleRequest?.progress ?? 0),
        RequestState.ProcessingAsset => 0.6f + (0.3f * ProcessProgress),
        _ => 1,
    };

    /// <summary>Whether the bundle is loaded, so that the asset itself is loading.</summary>
    protected bool HasBundle { get; set; }

    protected virtual float ProcessProgress => assetBundleRequest?.Progress ?? 0;

    /// <summary>Creates a completed request for an asset that is loaded already.</summary>
    [Exposed]
    public static AssetRequest GetEmptyAssetRequest(EngineObject asset)
    {
        var request = new AssetRequest(null, "") { asset = asset };
        request.Succeed();
        // The manager updates even a finished request once, so callbacks that the caller adds
        // right after this call still run.
        Facade.GetManager<AsyncRequestManager>().HoldRequest(request);
        return request;
    }

    public override void OnStart() => bundleRequest!.Start();

    public override void OnUpdate()
    {
        if (state == RequestState.ProcessingAsset) UpdateProcessAsset();
        else if (state == RequestState.LoadingAsset) UpdateLoadAsset();
    }

    /// <summary>Completes the request: successfully if it has an asset, else with an error. Unused: no asset comes from the web.</summary>
    public virtual void LoadAssetFromWWWRequest()
    {
        if (asset) Succeed();
        else Fail("WWWRequest.assetBundle and WWWRequest.mainAsset is null!");
    }

    public virtual void LoadAssetFromAssetBundle()
    {
        // A bundle request for an optional file that is missing succeeds without a bundle. The
        // message is empty, so only the state shows this failure.
        if (bundleRequest?.assetBundle is not { } bundle)
        {
            Fail("");
            return;
        }

        string? name = _assetName.Length > 0 ? _assetName : bundle.AssetNames.Count > 0 ? bundle.AssetNames[0] : null;
        if (name is null)
        {
            Fail("assetBundle.GetAllAssetNames is empty!");
            return;
        }

        assetBundleRequest = bundle.LoadAsync(name, type);
        HasBundle = true;
    }

    public virtual void UpdateProcessAsset()
    {
        if (assetBundleRequest is not { IsDone: true } finished) return;
        asset = finished.Result;
        if (asset) Succeed();
        else Fail(finished.Error ?? "asset load null!");
    }

    public virtual void UpdateLoadAsset()
    {
        // In the states not listed here, the bundle or its dependencies are still loading, and the
        // next update checks again.
        switch (bundleRequest?.state)
        {
            case BundleRequest.RequestState.Success:
                LoadAssetFromAssetBundle();
                break;
            case BundleRequest.RequestState.RequestError or BundleRequest.RequestState.DependenciesError:
                Fail(bundleRequest.error);
                break;
            // This state doesn't change by itself, so without this case the request would wait
            // forever.
            case BundleRequest.RequestState.None:
                Fail("The request for the bundle has no file, or was disposed of.");
                break;
        }
    }
}
