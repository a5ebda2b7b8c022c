using Engine.Assets;
using KX.Core;

namespace KX.Manager;

/// <summary>A script's request to open a bundle file. Dependencies are only opened if the caller adds them.</summary>
[Exposed]
public class BundleRequest : AsyncRequest
{
    private readonly string file = "";
    private readonly bool isRequired = true;
    private readonly List<BundleRequest> dependencies = [];

    /// <summary>The operation that opens the file; null once the bundle is open, even if dependencies aren't.</summary>
    private Operation<Bundle>? loadRequest;

    private Bundle? bundle;

    /// <summary>Creates a request without a file. It counts as done until dependencies are added.</summary>
    [Exposed] public BundleRequest() => Dispose();

    /// <summary>Creates a request to open the bundle file at a path.</summary>
    /// <param name="block">Whether a missing file is an error. Otherwise it is logged, and the request succeeds without a bundle.</param>
    [Exposed] public BundleRequest(string path, bool block = true) => (file, isRequired) = (path, block);

    [Exposed]
    public enum RequestState
    {
        None = 0,
        NotStart = 1,
        Downloading = 2,
        WaitingDependencies = 3,
        Success = 4,
        RequestError = 5,
        DependenciesError = 6,
    }

    [Exposed] public string path => file;

    [Exposed]
    public RequestState state => CurrentStage switch
    {
        Stage.NotStart => RequestState.NotStart,
        Stage.Loading => loadRequest is null ? RequestState.WaitingDependencies : RequestState.Downloading,
        Stage.Success => RequestState.Success,
        Stage.Error => loadRequest is null ? RequestState.DependenciesError : RequestState.RequestError,
        _ => RequestState.None,
    };

    [Exposed] public Bundle? assetBundle => bundle.OrNull();

    /// <summary>The average progress of the bundle and its dependencies, 0 to 1.</summary>
    public override float progress
    {
        get
        {
            if (isDone) return 1;
            float sum = loadRequest?.Progress ?? 1;
            foreach (var dependency in dependencies) sum += dependency.progress;
            return sum / (dependencies.Count + 1);
        }
    }

    /// <summary>Creates a request for a bundle that is open already, and stays open when the request is disposed of.</summary>
    [Exposed]
    public static BundleRequest CreateEmptyRequest(Bundle assetBundle)
    {
        var request = new BundleRequest { bundle = assetBundle };
        request.Begin();
        Facade.GetManager<AsyncRequestManager>().HoldRequest(request);
        return request;
    }

    // ---- Dependencies ----------------------------------------------------------------------------------------

    [Exposed] public void AddDependence(BundleRequest request) => AddDependencies([request]);

    [Exposed]
    public void AddDependencies(List<BundleRequest> list)
    {
        foreach (var request in list)
        {
            if (request.DependsOn(this))
            {
                Log.Error($"The bundles {file} and {request.file} need each other. The second dependency is ignored.");
                continue;
            }

            dependencies.Add(request);
            if (state != RequestState.NotStart) request.Start();
        }

        if (state is not (RequestState.None or RequestState.Success or RequestState.DependenciesError)) return;
        // The manager has dropped a request that was done.
        Facade.GetManager<AsyncRequestManager>().HoldRequest(this);
        Begin();
    }

    [Exposed] public void RemoveDependence(BundleRequest request) => dependencies.Remove(request);

    /// <summary>Closes the bundle, if this request opened it. Assets loaded from it stay.</summary>
    [Exposed]
    public override void Dispose()
    {
        base.Dispose();
        // A request for an open bundle has no file. Whoever opened the bundle closes it.
        if (file.Length > 0) bundle.OrNull()?.Unload(withAssets: false);
        bundle = null;
        if (loadRequest is not { } opening) return;
        loadRequest = null;
        if (opening.IsDone) opening.Result.OrNull()?.Unload(withAssets: false);
        else opening.Completed += done => ((Operation<Bundle>)done).Result.OrNull()?.Unload(withAssets: false);
    }

    private bool DependsOn(BundleRequest other) => this == other || dependencies.Exists(dependency => dependency.DependsOn(other));

    // ---- Loading ---------------------------------------------------------------------------------------------

    public override void OnStart()
    {
        if (!isRequired && !File.Exists(file))
        {
            Log.Error($"{file}{LogTexts.NotInTheGame}");
            Succeed();
            return;
        }

        loadRequest = AssetStore.OpenBundleAsync(file);

        // Registers a second time, to occupy two slots of the manager: that halves the number of bundle requests updated at once.
        Start();
        foreach (var dependency in dependencies.ToArray()) dependency.Start();
    }

    public override void OnUpdate()
    {
        if (state == RequestState.Downloading) TakeBundle();
        if (state == RequestState.WaitingDependencies) CheckDependencies();
    }

    private void TakeBundle()
    {
        if (!loadRequest!.IsDone) return;
        bundle = loadRequest.Result;
        if (assetBundle) loadRequest = null;
        else Fail($"AssetBundle {file} load null!");
    }

    private void CheckDependencies()
    {
        if (dependencies.Exists(static dependency => !dependency.isDone)) return;
        if (dependencies.FindLast(static dependency => dependency.CurrentStage == Stage.Error) is { } failed) Fail(failed.error);
        else Succeed();
    }
}
