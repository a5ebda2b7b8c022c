using Engine.Assets;
using KX.Core;

namespace KX.Manager;

/// <summary>Loads one asset out of a bundle that the scripts have asked for.</summary>
[Exposed]
public class AssetRequest : AsyncRequest
{
    /// <summary>The asset's name; empty for the first one in the bundle.</summary>
    protected readonly string _assetName;

    private string _error = "";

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
        state = bundleRequest is { state: BundleRequest.RequestState.NotStart } ? RequestState.NotStart : RequestState.LoadingAsset;
    }

    [Exposed]
    public enum RequestState
    {
        None = 0,
        NotStart = 1,

        /// <summary>The bundle is on its way.</summary>
        LoadingAsset = 2,

        /// <summary>The bundle is there, the asset is on its way.</summary>
        ProcessingAsset = 3,
        Success = 4,
        Error = 5,
    }

    [Exposed] public BundleRequest? bundleRequest { get; }

    [Exposed] public Operation<EngineObject>? assetBundleRequest { get; private set; }

    [Exposed] public EngineObject? asset { get; private set; }

    [Exposed] public RequestState state { get; protected set; }

    [Exposed] public Type type { get; }

    public override string error => _error;

    public override bool isDone => state is not (RequestState.NotStart or RequestState.LoadingAsset or RequestState.ProcessingAsset);

    public override float progress => state switch
    {
        RequestState.NotStart => 0,
        RequestState.LoadingAsset => 0.6f * (bundleRequest?.progress ?? 0),
        RequestState.ProcessingAsset => 0.6f + (0.3f * (Loading?.Progress ?? 0)),
        _ => 1,
    };

    /// <summary>What goes on once the bundle is there.</summary>
    protected virtual Operation? Loading => assetBundleRequest;

    /// <summary>Stands for an asset that is loaded already.</summary>
    [Exposed]
    public static AssetRequest GetEmptyAssetRequest(EngineObject asset)
    {
        var request = new AssetRequest(null, "") { asset = asset, state = RequestState.Success };
        Facade.GetManager<AsyncRequestManager>().HoldRequest(request);
        return request;
    }

    public override void OnStart()
    {
        if (state != RequestState.NotStart) return;
        bundleRequest!.Start();
        state = RequestState.LoadingAsset;
    }

    public override void OnUpdate()
    {
        if (state == RequestState.ProcessingAsset) UpdateProcessAsset();
        else if (state == RequestState.LoadingAsset) UpdateLoadAsset();
    }

    /// <summary>For assets that come from the web and not from a file. None do.</summary>
    public virtual void LoadAssetFromWWWRequest()
    {
        if (asset) state = RequestState.Success;
        else Fail("WWWRequest.assetBundle and WWWRequest.mainAsset is null!");
    }

    public virtual void LoadAssetFromAssetBundle()
    {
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
        state = RequestState.ProcessingAsset;
    }

    public virtual void UpdateProcessAsset()
    {
        if (assetBundleRequest is not { IsDone: true } finished) return;
        asset = finished.Result;
        if (asset) state = RequestState.Success;
        else Fail(finished.Error ?? "asset load null!");
    }

    public virtual void UpdateLoadAsset()
    {
        switch (bundleRequest?.state)
        {
            case BundleRequest.RequestState.Success:
                LoadAssetFromAssetBundle();
                break;
            case BundleRequest.RequestState.RequestError or BundleRequest.RequestState.DependenciesError:
                Fail(bundleRequest.error);
                break;
        }
    }

    protected void Fail(string error)
    {
        _error = error;
        state = RequestState.Error;
    }
}
