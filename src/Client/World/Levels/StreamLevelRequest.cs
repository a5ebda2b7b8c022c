using Framework;

namespace KX.Manager;

/// <summary>Loads a level that is split. It is done when all that lies near the player is there.</summary>
[Exposed]
public class StreamLevelRequest(BundleRequest? bundleRequest, string levelName, bool additive) : LevelRequest(bundleRequest, levelName, additive)
{
    /// <summary>Stands for a level that is loading already.</summary>
    [Exposed] public static StreamLevelRequest StreamCreateEmptyRequest(Operation<Scene> asyncOperation) => Follow(new StreamLevelRequest(null, "", false), asyncOperation);

    protected override SceneTask CreateTask() => StreamLevelTask.Create(_assetName, 0);
}
