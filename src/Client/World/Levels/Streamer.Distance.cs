using DynamicScene;

namespace KX.Manager;

public sealed partial class Streamer
{
    /// <summary>The <see cref="SceneData.sceneType"/> of sub-scenes that are loaded only in the grid cells around the player.</summary>
    private const int GridScene = 0;

    /// <summary>The <see cref="SceneData.sceneType"/> of sub-scenes that are always loaded.</summary>
    private const int LastingScene = 1;

    /// <summary>
    /// Seconds of real time between two checks of the distances or, without <see cref="UseDistance"/>, of whether the bundles of waiting
    /// sub-scenes are downloaded.
    /// </summary>
    public float positionCheckTime = 0.1f;

    /// <summary>The sub-scenes that a check goes through: of the grid those around the player and the loaded ones, and all of other types.</summary>
    private readonly HashSet<SceneData> scenesInRange = [];
    private readonly List<SceneData> toLoad = [];
    private readonly List<SceneData> toDestroy = [];
    private double lastCheck = double.MinValue;

    private void FollowDistances(Vector3 place)
    {
        if (Time.RealTime - lastCheck < positionCheckTime) return;
        lastCheck = Time.RealTime;
        foreach (var scene in scenesInRange)
        {
            if (scene.sceneType == LastingScene) continue;
            float distance = scene.GetDistance(place);
            if (scene.loaded && distance >= scene.UnLoadDistance) toDestroy.Add(scene);
            else if (!scene.loaded && distance <= scene.LoadDistance) toLoad.Add(scene);
        }

        foreach (var scene in toDestroy) Unload(scene);
        foreach (var scene in toLoad) Load(scene);
        toDestroy.Clear();
        toLoad.Clear();
    }
}
