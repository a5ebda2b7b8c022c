using Engine.Assets;
using KX.Core;

namespace KX.Manager;

/// <summary>Loads a level out of a bundle that the scripts have asked for.</summary>
[Exposed]
public class LevelRequest(BundleRequest? bundleRequest, string levelName, bool additive) : AssetRequest(bundleRequest, levelName)
{
    private readonly bool _additive = additive;
    private Operation<Scene>? _asyncOperation;

    [Exposed] public Operation? asyncOperation => _asyncOperation;

    [Exposed] public override float progress => base.progress;

    protected override Operation? Loading => _asyncOperation;

    /// <summary>Stands for a level that is loading already.</summary>
    [Exposed] public static LevelRequest CreateEmptyRequest(Operation<Scene> asyncOperation) => Follow(new LevelRequest(null, "", false), asyncOperation);

    public override void LoadAssetFromAssetBundle()
    {
        if (_assetName.Length == 0)
        {
            Fail("Level name is empty");
            return;
        }

        _asyncOperation = SceneLoader.LoadAsync(_assetName, _additive);
        state = RequestState.ProcessingAsset;
    }

    public override void LoadAssetFromWWWRequest() => Fail("WWWRequest.assetBundle is null!");

    public override void UpdateProcessAsset()
    {
        if (_asyncOperation is not { IsDone: true } finished) return;
        if (finished.Error is { } problem) Fail(problem);
        else state = RequestState.Success;
    }

    protected static T Follow<T>(T request, Operation<Scene> asyncOperation) where T : LevelRequest
    {
        request._asyncOperation = asyncOperation;
        request.state = RequestState.ProcessingAsset;
        Facade.GetManager<AsyncRequestManager>().HoldRequest(request);
        return request;
    }
}
