using Engine.Assets;
using Framework;
using KX.Core;

namespace KX.Manager;

/// <summary>A request to load a level from an asset bundle.</summary>
[Exposed]
public class LevelRequest(BundleRequest? bundleRequest, string levelName, bool additive) : AssetRequest(bundleRequest, levelName)
{
    private SceneTask? task;

    [Exposed] public Operation? asyncOperation { get; private set; }

    protected override float ProcessProgress => task?.progress ?? 0;

    /// <summary>Creates a request for a level that is already being loaded.</summary>
    [Exposed] public static LevelRequest CreateEmptyRequest(Operation<Scene> asyncOperation) => Follow(new LevelRequest(null, "", false), asyncOperation);

    public override void LoadAssetFromAssetBundle()
    {
        if (_assetName.Length == 0) Fail("Level name is empty");
        else Follow(SceneLoader.LoadAsync(_assetName, additive));
    }

    public override void LoadAssetFromWWWRequest() => Fail("WWWRequest.assetBundle is null!");

    public override void UpdateProcessAsset()
    {
        if (task is not { isDone: true }) return;
        if (task.isError) Fail(task.error);
        else Succeed();
    }

    /// <summary>Creates the task that waits for the scene, and then loads whatever else belongs to the level.</summary>
    protected virtual SceneTask CreateTask() => SceneTask.Create(_assetName, 0);

    protected static T Follow<T>(T request, Operation<Scene> asyncOperation) where T : LevelRequest
    {
        request.Follow(asyncOperation);
        Facade.GetManager<AsyncRequestManager>().HoldRequest(request);
        return request;
    }

    private void Follow(Operation<Scene> loading)
    {
        asyncOperation = loading;
        task = CreateTask();
        task.Follow(loading);
        HasBundle = true;
    }
}
