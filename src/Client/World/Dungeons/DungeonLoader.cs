using System.Collections;
using System.Diagnostics;
using Engine.Graphics;
using Engine.Navigation;
using Engine.Rendering;
using Framework;
using KX.Core;
using KX.Game;
using KX.Utility;
using Scripting;

namespace KX.Manager;

/// <summary>Builds a procedural dungeon: loads its rooms and corridor tiles, generates a layout, and creates the navigation mesh.</summary>
public class DungeonLoader : Behaviour
{
    private const string ObjectName = "DungeonLoader";

    /// <summary>The time per frame for placing rooms and tiles, in milliseconds.</summary>
    private const double BuildTime = 2;

    private static readonly string[] tilesType =
        ["N3E3", "N3S3", "N3S3E3", "N3S3W3", "N3S3W3E3", "N3W3", "N3W3E3", "S3E3", "S3W3", "S3W3E3", "W3E3"];

    private readonly Dictionary<string, GameObject> tiles = [];
    private readonly List<RoomInfo> roomList = [];
    private readonly List<AssetLoadTask> loads = [];

    /// <summary>The requests for the light maps of all rooms, in pairs: colours, directions. Null for a missing texture.</summary>
    private readonly List<BaseRequest?> lightMapRequests = [];
    private TaskQueuedScheduler queue = null!;
    private Routine? building;
    private int loadedCount;
    private int height;
    private int width;
    private int tileSize;
    private bool isSynchronous;

    /// <summary>Whether the dungeon is complete, or can't be built; see <see cref="error"/>.</summary>
    public bool isDone { get; private set; }

    /// <summary>The reason why the dungeon can't be built; empty if there is none.</summary>
    public string error { get; private set; } = "";

    /// <summary>The progress from 0 to 1: the fraction of loaded prefabs, where building the dungeon counts as one more.</summary>
    public float progress => isDone ? 1 : loadedCount / (loads.Count + 1f);

    /// <summary>Starts to build a dungeon in a scene. Returns null when the scene has no active object called "DungeonLoader".</summary>
    /// <param name="table">The description of the dungeon; see <see cref="StartLoad"/>.</param>
    public static DungeonLoader? Begin(Scene scene, LuaTable table)
    {
        var places = new List<Transform>();
        foreach (var root in scene.Roots) root.GetComponentsInChildren(places);
        if (places.Find(static place => place.GameObject.Name == ObjectName)?.GameObject is not { } home) return null;
        var loader = home.GetOrAddComponent<DungeonLoader>();
        loader.Initialize();
        loader.StartLoad(table);
        return loader;
    }

    public void Initialize() => queue = GameObject.GetOrAddComponent<TaskQueuedScheduler>();

    /// <summary>Loads the rooms and tiles, and starts to build when all are loaded.</summary>
    /// <param name="table">
    /// { sceneName, width, height, tileSize, roomNum, prefabRoomNum }: sizes in metres, the number of rooms, and how many room prefabs exist. The
    /// dungeon has the first roomNum of these rooms, each once.
    /// </param>
    public void StartLoad(LuaTable table)
    {
        tileSize = table.Get("tileSize", 3);
        (height, width) = (table.Get("height", 0) / tileSize, table.Get("width", 0) / tileSize);
        string sceneName = table.Get("sceneName", "");
        int roomCount = Math.Min(table.Get("roomNum", 0), table.Get("prefabRoomNum", 0));
        for (int i = 0; i < roomCount; i++)
            Load($"Procedural/{sceneName}/room/{sceneName}_room_{i}.prefab", AddRoom);
        foreach (string type in tilesType)
            Load($"Procedural/{sceneName}/road/{sceneName}_{type}.prefab", (path, tile) => AddTile(type, path, tile));
    }

    /// <summary>Loads and builds the rest of the dungeon within this call.</summary>
    internal void Finish()
    {
        isSynchronous = true;
        while (loadedCount < loads.Count)
        {
            foreach (var load in loads) load.request?.WaitForLoad();
            queue.UpdateTaskes();
        }

        while (!isDone && building!.Step())
        {
        }
    }

    // ---- Loading ---------------------------------------------------------------------------------------------

    private void Load(string path, Action<string, GameObject?> add)
    {
        var load = new AssetLoadTask(path, GameObject);
        loads.Add(load);
        queue.PushTask(load, null, _ =>
        {
            add(path, load.asset as GameObject);
            if (++loadedCount == loads.Count) building = StartRoutine(CreateProceduralDungeon());
        });
    }

    /// <summary>Adds a loaded room to the dungeon. Logs an error instead if the prefab is missing or has no RoomInfo.</summary>
    private void AddRoom(string path, GameObject? template)
    {
        if (template.OrNull()?.GetComponent<RoomInfo>() is { } room) roomList.Add(room);
        else GameLog.LogError($"The dungeon is built without the room {path}: the prefab is missing or has no RoomInfo.");
    }

    private void AddTile(string type, string path, GameObject? template)
    {
        if (template) tiles[type] = template;
        else error = $"The dungeon can't be built: the corridor tile {path} is missing.";
    }

    // ---- Building --------------------------------------------------------------------------------------------

    private IEnumerator CreateProceduralDungeon()
    {
        DungeonLayout? layout = null;
        if (error.Length == 0)
        {
            GenDungeon.Instance.Init(height, width);
            var planning = GenDungeon.Instance.AddFixedRoomInBackground(roomList);
            while (!isSynchronous && !planning.IsCompleted) yield return null;
            layout = planning.Result;
            if (layout is null) error = "The dungeon can't be built: no layout was found for its rooms.";
        }

        if (layout is not null)
        {
            int[] lightMapStarts = LoadLightMaps();
            while (!isSynchronous && lightMapRequests.Exists(static request => request is { isDone: false })) yield return null;
            RebuildLightMaps();
            var clock = Stopwatch.StartNew();
            for (int i = 0; i < roomList.Count; i++)
            {
                PlaceRoom(roomList[i], layout.cellList[i]).ApplyLightMap(lightMapStarts[i]);
                if (clock.Elapsed.TotalMilliseconds < BuildTime) continue;
                yield return null;
                clock.Restart();
            }

            foreach (var (tile, place) in FindTiles(layout.tileNames))
            {
                Place(tile, place);
                if (clock.Elapsed.TotalMilliseconds < BuildTime) continue;
                yield return null;
                clock.Restart();
            }

            // Finish() doesn't wait for operations that are yielded, but its caller needs the navigation mesh at once.
            var navigationMesh = BuildNavigationMesh();
            yield return navigationMesh;
            navigationMesh.Finish();
        }
        else
        {
            GameLog.LogError(error);
        }

        isDone = true;
    }

    /// <summary>Instantiates a room's prefab at the centre of its cells. The prefab has its origin at the centre of the room.</summary>
    private RoomInfo PlaceRoom(RoomInfo room, GenDungeon.Cell cell) =>
        Place(room.GameObject, new Vector3(cell.x + ((cell.w - 1) * 0.5f), 0, cell.y + ((cell.h - 1) * 0.5f))).GetComponent<RoomInfo>()!;

    private IEnumerable<(GameObject Tile, Vector3 Place)> FindTiles(string[,] names)
    {
        for (int row = 0; row < names.GetLength(0); row++)
            for (int column = 0; column < names.GetLength(1); column++)
                if (names[row, column].Length > 0) yield return (tiles[names[row, column]], new Vector3(column, 0, row));
    }

    /// <summary>Creates an object at a position in grid cells. The grid starts at the origin of the world, not at this component's object.</summary>
    private GameObject Place(GameObject template, Vector3 cell) =>
        GameObject.Instantiate(template, cell * tileSize, template.Transform.Rotation, Transform);

    /// <summary>Starts to load the light maps of all rooms, and returns for each room the index of its first light map.</summary>
    private int[] LoadLightMaps()
    {
        int[] starts = new int[roomList.Count];
        for (int i = 0; i < starts.Length; i++)
        {
            var room = roomList[i];
            starts[i] = lightMapRequests.Count / 2;
            for (int map = 0; map < room.lightMapFars.Length; map++) lightMapRequests.AddRange([RequestLightMap(room.lightMapFars, map), RequestLightMap(room.lightMapNears, map)]);
        }

        return starts;
    }

    /// <summary>Replaces the light maps of the scene by those of the rooms.</summary>
    private void RebuildLightMaps() => LightMap.All =
        [.. lightMapRequests.Chunk(2).Select(static pair => new LightMap { Color = TextureOf(pair[0]), Direction = TextureOf(pair[1]) })];

    private static BaseRequest? RequestLightMap(string[] paths, int index)
    {
        if (index >= paths.Length || string.IsNullOrEmpty(paths[index])) return null;
        var request = Facade.GetManager<ResourcesManager>().LoadAssetAsync(paths[index]);
        Facade.GetManager<ResourcesManager>().DisposeOnChangeScene(request);
        return request;
    }

    private static Texture2D? TextureOf(BaseRequest? request)
    {
        request?.WaitForLoad();
        return request?.asset as Texture2D;
    }

    private static Operation BuildNavigationMesh() => new GameObject("navmesh").AddComponent<NavigationSurface>().BuildInBackground();
}
