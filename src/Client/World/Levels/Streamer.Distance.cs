using DynamicScene;

namespace KX.Manager;

public sealed partial class Streamer
{
    /// <summary>The <see cref="SceneData.sceneType"/> of sub-scenes that are loaded only in the grid cells around the player.</summary>
    private const int GridScene = 0;

    /// <summary>The <see cref="SceneData.sceneType"/> of sub-scenes that are always loaded.</summary>
    private const int LastingScene = 1;

    /// <summary>
    /// Seconds of real time between two distance checks. Without <see cref="UseDistance"/>: between two attempts to load sub-scenes that are not
    /// downloaded yet.
    /// </summary>
    public float positionCheckTime = 0.1f;

    /// <summary>
    /// The sub-scenes whose distances are checked. Those of the type <see cref="GridScene"/> are included only while they are loaded or in the grid
    /// cells around the player.
    /// </summary>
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
