using Addons.Pooling;
using Engine.Graphics;
using Engine.Navigation;
using Engine.Physics;
using Engine.Rendering;
using KX.Const;
using KX.Core;
using KX.Game;
using KX.Manager;
using KX.Utility;
using Scripting;

namespace KX;

/// <summary>Knows the ground heights of the current map, and shows what lies close to the camera only.</summary>
public class MapCfgMgr : View
{
    private const string TerrainPath = "Art/NewSceneRes/common/mapTerrain.prefab";

    /// <summary>The heights are stored for this many points in each direction, a metre apart.</summary>
    private const int GridSize = 257;

    /// <summary>How far the camera moves before anything is looked at anew, how far ahead of it that is, and how far around.</summary>
    private const float updateDis = 2;
    private const float offDis = 3;
    private const float showRange = 16;

    private static readonly PropertyId useHeightMapId = "_useHeightMap";

    private readonly List<MapConfig> mapConfigs = [];
    private readonly List<MapConfig> showList = [];
    private readonly List<MapConfig> waitingLoadPrefab = [];
    private readonly Dictionary<MapConfig, MapPrefabTask> loadedPrefab = [];

    /// <summary>Called when the map is ready to be entered.</summary>
    public Action? enterGameAction;

    private MapCfgData? mapData;
    private GameObject? mapRoot;
    private GameObject? mapTerrain;
    private Framework.BaseRequest? terrainRequest;
    private TaskQueuedScheduler? taskQueue;
    private string sceneName = "";
    private bool isInit;

    /// <summary>Where the camera was last, and the place ahead of it around which things are shown.</summary>
    private Vector3 curPos;
    private Vector3 targetPos;

    /// <summary>The map that one is on now; null where there is none.</summary>
    public static MapCfgMgr? current { get; private set; }

    public override string[] messages => ["UPDATE_CAMERA_POS"];

    // ---- The beginning ---------------------------------------------------------------------------------------

    /// <summary>Takes up the map of the scene. Without one the ground is felt for, and the game goes on.</summary>
    public void Init()
    {
        sceneName = GameObject.Scene!.Name;
        Facade.GetManager<SpawnPool>().OrNull()?.ClearUnusedPrefabPool();
        GameLog.Log($"进入地图------------{sceneName}");
        if (!FindMap())
        {
            Complete();
            return;
        }

        terrainRequest = Facade.GetManager<ResourcesManager>().LoadAssetAsync(TerrainPath, typeof(GameObject), Framework.ResourceManager.DefaultCacheTime);
        terrainRequest.AddAction(() =>
        {
            MakeTerrain();
            Complete();
        });
    }

    private void Complete()
    {
        GameLog.Log(isInit ? "当前地图有高度图----1111" : "当前地图无高度图----2222");
        ShaderGlobals.SetInt(useHeightMapId, isInit ? 1 : 0);
        enterGameAction?.Invoke();
    }

    private bool FindMap()
    {
        mapData = GlobalGenerator.mapData;
        if (!mapData)
        {
            GameLog.Log($"没找到地形数据,不初始化--{sceneName}");
            return false;
        }

        mapRoot = GameObject.Scene!.Roots.LastOrDefault(static root => root.Name == "root");
        if (mapRoot) return true;
        GameLog.Log($"The map {sceneName} has no object called root.");
        return false;
    }

    private void MakeTerrain()
    {
        if (terrainRequest!.gameObject is not { } template)
        {
            GameLog.LogError("没找到地形预制体-----------------------");
            return;
        }

        mapTerrain = GameObject.Instantiate(template, Transform);
        if (mapTerrain.GetComponentInChildren<MeshRenderer>(includeInactive: true) is { } renderer)
        {
            if (mapData!.materials.Count > 0) renderer.SharedMaterials = [.. mapData.materials];
            else if (LoadMaterial() is { } own) renderer.SharedMaterial = own;
        }

        var terrainAutoBuild = mapTerrain.GetOrAddComponent<TerrainAutoBuild>();
        terrainAutoBuild.heightMap = mapData!.heightMap;
        terrainAutoBuild.heightParams = mapData.heightParams;
        terrainAutoBuild.ApplyHeight();

        taskQueue = GameObject.GetOrAddComponent<TaskQueuedScheduler>();
        taskQueue.maxTaskCount = 10;
        mapConfigs.AddRange(mapData.mapConfig);
        MoveTerrain();
        isInit = true;
    }

    private Material? LoadMaterial()
    {
        var request = Facade.GetManager<ResourcesManager>().LoadAsset($"Art/NewSceneRes/{sceneName}/Materials/{sceneName}_terrain.mat");
        DisposeOnDestroy.Add(mapTerrain, request);
        return request.res as Material;
    }

    protected override void OnAdded()
    {
        base.OnAdded();
        current = this;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (ReferenceEquals(current, this)) current = null;
        isInit = false;
        taskQueue.OrNull()?.StopAllTask();
        foreach (var task in loadedPrefab.Values) task.Destroy();
        loadedPrefab.Clear();
        showList.Clear();
        mapConfigs.Clear();
        EngineObject.Destroy(mapTerrain);
        terrainRequest?.Dispose();
        if (GlobalGenerator.mapData == mapData) GlobalGenerator.mapData = null;
    }

    // ---- What lies near the camera ---------------------------------------------------------------------------

    public override void OnMessage(IMessage message)
    {
        if (isInit && message.body is LuaTable place) SetShowPos(place.Get("pos", Vector4.Zero));
    }

    /// <summary>Tells where the camera is. Nothing or nonsense stands for the hero's place.</summary>
    public void SetShowPos(Vector4 pos)
    {
        var place = new Vector3(pos.X, 0, pos.Z);
        if (!float.IsFinite(pos.X) || !float.IsFinite(pos.Z) || place == Vector3.Zero)
        {
            if (HeroPlace.Agent.OrNull() is { } agent) place = agent.Position with { Y = 0 };
        }

        if (Vector3.Distance(place, curPos) < updateDis) return;
        targetPos = place + (Mathx.NormalizeOrZero(place - curPos) * offDis);
        curPos = place;
        MoveTerrain();
        UpdateShown();
    }

    private void MoveTerrain()
    {
        if (mapTerrain) mapTerrain.Transform.Position = new Vector3(MathF.Round(targetPos.X), 0, MathF.Round(targetPos.Z));
    }

    private void UpdateShown()
    {
        foreach (var config in mapConfigs)
        {
            config.distance = Vector3.Distance(targetPos, config.pos);
            if (config.distance <= showRange && !showList.Contains(config)) waitingLoadPrefab.Add(config);
        }

        for (int i = showList.Count - 1; i >= 0; i--)
        {
            if (showList[i].distance <= showRange) continue;
            loadedPrefab[showList[i]].modelObj.OrNull()?.SetActive(false);
            showList.RemoveAt(i);
        }

        waitingLoadPrefab.Sort(static (one, other) => one.distance.CompareTo(other.distance));
        foreach (var config in waitingLoadPrefab) Show(config);
        waitingLoadPrefab.Clear();
    }

    private void Show(MapConfig config)
    {
        showList.Add(config);
        if (loadedPrefab.TryGetValue(config, out var known))
        {
            known.modelObj.OrNull()?.SetActive(true);
            return;
        }

        var task = new MapPrefabTask(config);
        loadedPrefab.Add(config, task);
        taskQueue!.PushTask(task, null, _ => Place(task));
    }

    private void Place(MapPrefabTask task)
    {
        if (task.modelObj is not { } made)
        {
            GameLog.Log("资源加载失败-------------------");
            return;
        }

        var config = task.mapConfig;
        var parent = mapRoot.OrNull()?.Transform.Find(config.objPath);
        made.Name = config.name;
        made.Transform.SetParent(parent, keepWorldPlacement: false);
        made.Transform.LocalPosition = config.pos;
        made.Transform.LocalRotation = config.rotation;
        made.Transform.LocalScale = config.scale;
        made.SetActive(showList.Contains(config));
    }

    // ---- The ground ------------------------------------------------------------------------------------------

    /// <summary>The height of the ground at a place.</summary>
    /// <param name="y">The answer beyond the edge of the map; elsewhere only a hint.</param>
    public float GetHeight(float x, float y, float z)
    {
        if (!isInit || !mapData || mapData.terrainHeight.Length == 0) return FeelForGround(new Vector3(x, y, z));
        var (column, row) = ((int)MathF.Floor(x), (int)MathF.Floor(z));
        if ((uint)column >= GridSize || (uint)row >= GridSize) return y;

        var heights = mapData.terrainHeight.AsSpan((row * GridSize) + column);
        if (column + 1 == GridSize || row + 1 == GridSize) return heights[0].height;
        var (right, up) = (x - column, z - row);
        float left = Mathx.Lerp(heights[0].height, heights[GridSize].height, up);
        return Mathx.Lerp(left, Mathx.Lerp(heights[1].height, heights[GridSize + 1].height, up), right) + 0.01f;
    }

    /// <summary>For maps without stored heights: what lies below a place, or else the nearest ground that can be walked on.</summary>
    private static float FeelForGround(Vector3 place)
    {
        const float radius = 0.2f, reach = 50, above = 3 + radius;
        var start = place + new Vector3(0, above, 0);
        if (PhysicsWorld.SphereCast(start, radius, -Vector3.UnitY, reach, LayerDefine.MapHeightColliderLayers, out var hit)
            || PhysicsWorld.Raycast(start, -Vector3.UnitY, reach, LayerDefine.MapHeightColliderLayers, out hit)) return hit.Point.Y;
        return NavigationWorld.SamplePosition(place + new Vector3(0, 2, 0), reach, out var ground) ? ground.Position.Y : place.Y;
    }

    /// <summary>Brings one thing of the map.</summary>
    private sealed class MapPrefabTask(MapConfig config) : PrefabLoadTask(config.prefabPath, config.name, null)
    {
        public MapConfig mapConfig => config;
    }
}
