using Engine.Assets;
using KX.Core;

namespace KX.Manager;

/// <summary>Opens one bundle file for the scripts, who say themselves what else it needs.</summary>
[Exposed]
public class BundleRequest : AsyncRequest
{
    private readonly string file = "";
    private readonly bool waits = true;
    private readonly List<BundleRequest> dependencies = [];

    /// <summary>The file on its way, or what kept it from coming.</summary>
    private Operation<Bundle>? loadRequest;

    private Bundle? bundle;

    /// <summary>Opens nothing by itself.</summary>
    [Exposed] public BundleRequest() => Dispose();

    /// <param name="block">Whether a missing file is a failure, or just gives no bundle.</param>
    [Exposed] public BundleRequest(string path, bool block = true) => (file, waits) = (path, block);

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

    /// <summary>The bundle and each that it needs have an equal share.</summary>
    public override float progress
    {
        get
        {
            if (isDone) return 1;
            float sum = loadRequest?.Progress ?? 1;
            foreach (var needed in dependencies) sum += needed.progress;
            return sum / (dependencies.Count + 1);
        }
    }

    /// <summary>Stands for a bundle that is open already.</summary>
    [Exposed]
    public static BundleRequest CreateEmptyRequest(Bundle assetBundle)
    {
        var request = new BundleRequest { bundle = assetBundle };
        request.Begin();
        Facade.GetManager<AsyncRequestManager>().HoldRequest(request);
        return request;
    }

    // ---- What else it needs ----------------------------------------------------------------------------------

    [Exposed] public void AddDependence(BundleRequest request) => AddDependencies([request]);

    [Exposed]
    public void AddDependencies(List<BundleRequest> list)
    {
        foreach (var request in list)
        {
            if (request.Needs(this))
            {
                Log.Error($"The bundles {file} and {request.file} need each other. Only one can wait.");
                continue;
            }

            dependencies.Add(request);
            if (state != RequestState.NotStart) request.Start();
        }

        // The pump has let go of one that was done.
        if (state is RequestState.Success or RequestState.DependenciesError) Facade.GetManager<AsyncRequestManager>().HoldRequest(this);
        if (state is RequestState.None or RequestState.Success or RequestState.DependenciesError) Begin();
    }

    [Exposed] public void RemoveDependence(BundleRequest request) => dependencies.Remove(request);

    /// <summary>Closes the bundle, if this request has opened it. What was loaded from it stays.</summary>
    [Exposed]
    public override void Dispose()
    {
        base.Dispose();
        // One that stands for a bundle has no file, and leaves the bundle to whoever opened it.
        if (file.Length > 0) bundle.OrNull()?.Unload(withAssets: false);
        bundle = null;
        if (loadRequest is not { } opening) return;
        loadRequest = null;
        if (opening.IsDone) opening.Result.OrNull()?.Unload(withAssets: false);
        else opening.Completed += done => ((Operation<Bundle>)done).Result.OrNull()?.Unload(withAssets: false);
    }

    private bool Needs(BundleRequest other) => this == other || dependencies.Exists(needed => needed.Needs(other));

    // ---- The steps -------------------------------------------------------------------------------------------

    public override void OnStart()
    {
        if (!waits && !File.Exists(file))
        {
            Log.Error($"{file}{LogTexts.NotInTheGame}");
            Succeed();
            return;
        }

        loadRequest = AssetStore.OpenBundleAsync(file);

        // A bundle takes two places in the queue, so that no more than half of it is on its way at once.
        Start();
        foreach (var needed in dependencies.ToArray()) needed.Start();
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
        if (dependencies.Exists(static needed => !needed.isDone)) return;
        if (dependencies.FindLast(static needed => needed.CurrentStage == Stage.Error) is { } failed) Fail(failed.error);
        else Succeed();
    }
}
