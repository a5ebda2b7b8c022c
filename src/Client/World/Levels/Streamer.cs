using DynamicScene;
using Engine.Rendering;
using Framework;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Streams a large level: loads its sub-scenes when the player comes near, and unloads them when the player is far away.</summary>
public sealed partial class Streamer : Behaviour
{
    private const string SceneExtension = ".scene";

    private static readonly List<Streamer> streamerList = [];

    /// <summary>Describes how the level is split into sub-scenes.</summary>
    public SceneCollection? sceneCollection;

    /// <summary>Whether to load by the distance to each sub-scene, and not only by the grid cells around the player.</summary>
    public bool UseDistance = true;

    /// <summary>The transform around which sub-scenes are loaded, by default the hero's. While it is null, the main camera's is used.</summary>
    public Transform? player;

    private readonly Dictionary<int, SceneData> scenesArray = [];

    /// <summary>The sub-scenes that are loaded or being loaded, each with its request.</summary>
    private readonly Dictionary<SceneData, BaseRequest> loadingScenes = [];

    private Transform? camera;

    // ---- All streamers together ------------------------------------------------------------------------------

    /// <summary>
    /// The average progress of all streamers, from 0 to 1. A streamer without sub-scenes to load counts as 0, so use <see cref="IsAllDone"/> to
    /// detect the end. Updates all streamers first.
    /// </summary>
    public static float Progress
    {
        get
        {
            if (streamerList.Count == 0) return 0;
            float sum = 0;
            foreach (var streamer in streamerList)
            {
                streamer.OnFrame();
                sum += streamer.LoadingProgress;
            }

            return sum / streamerList.Count;
        }
    }

    /// <summary>Whether any level with a streamer is loaded.</summary>
    internal static bool Exists => streamerList.Count > 0;

    /// <summary>Whether all streamers have finished loading. Each one is updated before it is checked. False when there are none.</summary>
    public static bool IsAllDone
    {
        get
        {
            if (streamerList.Count == 0) return false;
            foreach (var streamer in streamerList)
            {
                streamer.OnFrame();
                if (!streamer.isDone) return false;
            }

            return true;
        }
    }

    /// <summary>Registers the root object of a loaded sub-scene. It is identified by its own id, and the section and area of its level.</summary>
    public static void RegisterSceneGameObject(int id, int sectionID, int areaID, GameObject sceneGO)
    {
        foreach (var streamer in streamerList) streamer.AddSceneGO(id, sectionID, areaID, sceneGO);
    }

    public static void UnRegisterSceneGameobject(int id, int sectionID, int areaID)
    {
        foreach (var streamer in streamerList) streamer.DelSceneGo(id, sectionID, areaID);
    }

    // ---- One streamer ----------------------------------------------------------------------------------------

    public bool isDone => Followed && currentlySceneLoading == 0;

    public float LoadingProgress
    {
        get
        {
            if (loadingScenes.Count == 0) return 0;
            float sum = 0;
            foreach (var request in loadingScenes.Values) sum += request.progress;
            return sum / loadingScenes.Count;
        }
    }

    /// <summary>The number of sub-scenes that are still being loaded.</summary>
    /// <remarks>Those that fail or don't register their root object count as loaded, so that nothing waits for them for ever.</remarks>
    private int currentlySceneLoading
    {
        get
        {
            int count = 0;
            foreach (var (scene, request) in loadingScenes)
                if (!scene.sceneGo && !request.isDone) count++;
            return count;
        }
    }

    public void AddSceneGO(int id, int sectionID, int areaID, GameObject sceneGO)
    {
        if (FindSubScene(id, sectionID, areaID) is { } scene) scene.sceneGo = sceneGO;
    }

    public void DelSceneGo(int id, int sectionID, int areaID)
    {
        if (FindSubScene(id, sectionID, areaID) is { } scene) scene.sceneGo = null;
    }

    protected override void OnAdded()
    {
        streamerList.Add(this);
        if (!sceneCollection)
        {
            GameLog.LogError("No scene collection in streamer");
            return;
        }

        foreach (var scene in sceneCollection.sceneData)
        {
            scenesArray[scene.id] = scene;
            if (scene.sceneType == LastingScene) Load(scene);
            else if (scene.sceneType != GridScene) scenesInRange.Add(scene);
        }
    }

    protected override void OnFrame()
    {
        if (!player) player = HeroTransforms.Agent;
        if (!player && !camera) camera = GameObject.FindWithTag(Camera.MainTag).OrNull()?.Transform;
        if (Followed is not { } followed) return;
        FollowCell(followed.Position);
        if (UseDistance) FollowDistances(followed.Position);
        else LoadWaiting();
    }

    protected override void OnDestroy()
    {
        streamerList.Remove(this);
        foreach (var scene in scenesArray.Values)
            if (scene.loaded) Unload(scene);
    }

    private Transform? Followed => player.OrNull() ?? camera.OrNull();

    // ---- Loading and unloading -------------------------------------------------------------------------------

    private void Load(SceneData scene)
    {
        scene.loaded = true;
        if (Facade.GetManager<ResourcesManager>().OrNull()?.LoadLevel(NameOf(scene), additive: true) is not { } request) return;
        loadingScenes[scene] = request;
        request.AddAction(() =>
        {
            if (!scene.sceneGo && !request.isError) GameLog.LogError($"The sub-scene {scene.sceneName} has no SceneSplitInfo with the id {scene.id}.");
        });
    }

    private void Unload(SceneData scene)
    {
        scene.loaded = false;
        loadingScenes.Remove(scene);
        Facade.GetManager<ResourcesManager>().OrNull()?.UnloadLevel(NameOf(scene));
    }

    private static string NameOf(SceneData scene) =>
        scene.sceneName.EndsWith(SceneExtension, StringComparison.Ordinal) ? scene.sceneName[..^SceneExtension.Length] : scene.sceneName;

    private SceneData? FindSubScene(int id, int sectionID, int areaID) =>
        sceneCollection && sceneCollection.sectionID == sectionID && sceneCollection.areaID == areaID ? scenesArray.GetValueOrDefault(id) : null;
}
