using Framework;

namespace KX.Manager;

/// <summary>Loads a streamed level, with its sub-scenes near the player.</summary>
[Exposed]
public class StreamLevelRequest(BundleRequest? bundleRequest, string levelName, bool additive) : LevelRequest(bundleRequest, levelName, additive)
{
    /// <summary>Creates a request for a level that is already being loaded.</summary>
    [Exposed] public static StreamLevelRequest StreamCreateEmptyRequest(Operation<Scene> asyncOperation) => Follow(new StreamLevelRequest(null, "", false), asyncOperation);

    protected override SceneTask CreateTask() => StreamLevelTask.Create(_assetName, 0);
}
