using DynamicScene;
using Engine.Rendering;
using Framework;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Brings the sub-scenes of a large level when the player comes near, and takes them away behind him.</summary>
public sealed partial class Streamer : Behaviour
{
    private const string SceneExtension = ".scene";

    private static readonly List<Streamer> streamerList = [];

    /// <summary>How the level is split.</summary>
    public SceneCollection? sceneCollection;

    /// <summary>Go by the distance to each sub-scene, or by the cells of the grid around the player.</summary>
    public bool UseDistance = true;

    /// <summary>Who is followed: the hero, unless the level names somebody else. Before there is a hero, it is the camera.</summary>
    public Transform? player;

    private readonly Dictionary<int, SceneData> scenesArray = [];

    /// <summary>The sub-scenes that were asked for, each with its load.</summary>
    private readonly Dictionary<SceneData, BaseRequest> loadingScenes = [];

    private Transform? camera;

    // ---- All streamers together ------------------------------------------------------------------------------

    /// <summary>How much of what is wanted near the player has come, 0 to 1.</summary>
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

    /// <summary>Whether all that is wanted near the player is there.</summary>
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

    /// <summary>The topmost object of a sub-scene is there.</summary>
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

    /// <summary>How many sub-scenes are on their way. What fails, or doesn't say that it is there, counts as arrived: nobody must wait for it for ever.</summary>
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
        if (FindOwn(id, sectionID, areaID) is { } scene) scene.sceneGo = sceneGO;
    }

    public void DelSceneGo(int id, int sectionID, int areaID)
    {
        if (FindOwn(id, sectionID, areaID) is { } scene) scene.sceneGo = null;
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
            if (scene.sceneType != GridScene) scenesInRange.Add(scene);
            if (scene.sceneType == LastingScene) Load(scene);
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

    // ---- Coming and going ------------------------------------------------------------------------------------

    private void Load(SceneData scene)
    {
        scene.loaded = true;
        if (Facade.GetManager<ResourcesManager>().OrNull()?.LoadLevel(NameOf(scene), additive: true) is not { } request) return;
        loadingScenes[scene] = request;
        request.AddAction(() =>
        {
            if (!scene.sceneGo && !request.isError) GameLog.LogError($"No object of the sub-scene {scene.sceneName} says that it is number {scene.id}.");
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

    private SceneData? FindOwn(int id, int sectionID, int areaID) =>
        sceneCollection && sceneCollection.sectionID == sectionID && sceneCollection.areaID == areaID ? scenesArray.GetValueOrDefault(id) : null;
}
