using DynamicScene;

namespace KX.Manager;

public sealed partial class Streamer
{
    /// <summary>The types of sub-scenes with special rules.</summary>
    private const int GridScene = 0;
    private const int LastingScene = 1;

    /// <summary>Seconds of real time between two checks of the distances, or of whether downloads are complete.</summary>
    public float positionCheckTime = 0.1f;

    /// <summary>The sub-scenes whose distance is checked: all that are loaded, and those of the cells around the player.</summary>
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
