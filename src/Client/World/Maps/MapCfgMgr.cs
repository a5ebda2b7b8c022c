using Addons.Pooling;
using Engine.Graphics;
using Engine.Navigation;
using Engine.Physics;
using KX.Const;
using KX.Core;
using KX.Game;
using KX.Manager;
using KX.Utility;
using Scripting;

namespace KX;

/// <summary>Manages the current map: returns ground heights, and shows terrain and props near the camera.</summary>
public class MapCfgMgr : View
{
    private const string TerrainPath = "Art/NewSceneRes/common/mapTerrain.prefab";

    /// <summary>The distance in metres that the camera moves before terrain and props are updated.</summary>
    private const float updateDis = 2;

    /// <summary>How far ahead of the moving camera the terrain and the shown props are centred, in metres.</summary>
    private const float offDis = 3;

    private static readonly PropertyId useHeightMapId = "_useHeightMap";

    /// <summary>Called when <see cref="Init"/> is complete, even if the map has no terrain or it can't be loaded.</summary>
    public Action? enterGameAction;

    private MapCfgData? mapData;
    private Framework.BaseRequest? terrainRequest;
    private GroundHeights? ground;
    private MapTerrain? terrain;
    private StreamedProps? props;

    /// <summary>The camera's position at the last update, with a y of 0; null before the first one.</summary>
    private Vector3? curPos;

    /// <summary>The instance of the current scene, even if that has no terrain; null in the first scene.</summary>
    public static MapCfgMgr? current { get; private set; }

    public override string[] messages => ["UPDATE_CAMERA_POS"];

    private bool isInit => terrain is not null;

    // ---- Initialization --------------------------------------------------------------------------------------

    /// <summary>Loads the terrain and props of the scene.</summary>
    /// <param name="data">The map data of the scene. If it is null, nothing is loaded, and ground heights come from raycasts.</param>
    public void Init(MapCfgData? data)
    {
        mapData = data;
        string sceneName = GameObject.Scene!.Name;
        Facade.GetManager<SpawnPool>().OrNull()?.ClearUnusedPrefabPool();
        GameLog.Log($"{LogTexts.EnteringMap}{sceneName}");
        if (FindRoot(sceneName) is not { } mapRoot)
        {
            Complete();
            return;
        }

        terrainRequest = Facade.GetManager<ResourcesManager>().LoadAssetAsync(TerrainPath, typeof(GameObject), Framework.ResourceManager.DefaultCacheTime);
        terrainRequest.AddAction(() =>
        {
            if (terrainRequest.gameObject.OrNull() is { } template) Show(template, mapRoot);
            else GameLog.LogError(LogTexts.NoGroundTemplate);
            Complete();
        });
    }

    /// <summary>Returns the ground height at a position.</summary>
    /// <param name="y">The result outside the map. On a map without stored heights, the ground is searched near this height.</param>
    public float GetHeight(float x, float y, float z) => ground?.At(x, z, outside: y) ?? RaycastGround(new Vector3(x, y, z));

    protected override void OnAdded()
    {
        base.OnAdded();
        current = this;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (ReferenceEquals(current, this)) current = null;
        props?.Destroy();
        terrain?.Destroy();
        (ground, terrain, props) = (null, null, null);
        terrainRequest?.Dispose();
    }

    /// <summary>Returns the scene's object "root", below which the props are placed. Null if there is none, or no map data.</summary>
    private GameObject? FindRoot(string sceneName)
    {
        if (!mapData)
        {
            GameLog.Log($"{LogTexts.NoGroundData}{sceneName}");
            return null;
        }

        var root = GameObject.Scene!.Roots.LastOrDefault(static root => root.Name == "root");
        if (!root) GameLog.Log($"The map {sceneName} has no object called root.");
        return root;
    }

    private void Show(GameObject template, GameObject mapRoot)
    {
        terrain = new MapTerrain(template, Transform, mapData!, GameObject.Scene!.Name);
        props = new StreamedProps(mapData!.mapConfig, mapRoot, GameObject.GetOrAddComponent<TaskQueuedScheduler>());
        if (mapData.terrainHeight.Length > 0) ground = new GroundHeights(mapData.terrainHeight);

        // Uses the last known position, since a camera at rest reports no new one.
        var place = curPos ?? default;
        curPos = null;
        SetShowPos(new Vector4(place, 0));
    }

    private void Complete()
    {
        GameLog.Log(isInit ? LogTexts.MapHasHeights : LogTexts.MapHasNoHeights);
        ShaderGlobals.SetInt(useHeightMapId, isInit ? 1 : 0);
        enterGameAction?.Invoke();
    }

    // ---- Terrain and props near the camera -------------------------------------------------------------------

    public override void OnMessage(IMessage message)
    {
        if (message.body is LuaTable place) SetShowPos(place.Get("pos", Vector4.Zero));
    }

    /// <summary>Updates terrain and props if the camera has moved by <see cref="updateDis"/>. Heights are ignored.</summary>
    /// <param name="pos">The camera's position. If it is invalid or zero, the hero's position is used.</param>
    public void SetShowPos(Vector4 pos)
    {
        var place = new Vector3(pos.X, 0, pos.Z);
        bool isValid = float.IsFinite(pos.X) && float.IsFinite(pos.Z);
        if (!isValid || place == Vector3.Zero)
        {
            if (HeroTransforms.Agent.OrNull() is { } agent) place = agent.Position with { Y = 0 };
            else if (!isValid) return;
        }

        if (curPos is { } last && Vector3.Distance(place, last) < updateDis) return;
        var targetPos = place + (Mathx.NormalizeOrZero(place - (curPos ?? place)) * offDis);
        curPos = place;
        terrain?.MoveTo(targetPos);
        props?.ShowAround(targetPos);
    }

    // ---- Maps without stored heights -------------------------------------------------------------------------

    /// <summary>
    /// Returns the ground height at a position by a raycast. Without a hit, uses the nearest point on the navigation mesh, or else the position
    /// itself.
    /// </summary>
    private static float RaycastGround(Vector3 place)
    {
        const float radius = 0.2f, reach = 50, above = 3 + radius;
        var start = place + new Vector3(0, above, 0);
        if (PhysicsWorld.SphereCast(start, radius, -Vector3.UnitY, reach, LayerDefine.MapHeightColliderLayers, out var hit)
            || PhysicsWorld.Raycast(start, -Vector3.UnitY, reach, LayerDefine.MapHeightColliderLayers, out hit)) return hit.Point.Y;
        return NavigationWorld.SamplePosition(place + new Vector3(0, 2, 0), reach, out var ground) ? ground.Position.Y : place.Y;
    }
}
