using Framework;
using KX.Core;
using KX.Game;
using KX.Utility;

namespace KX;

/// <summary>The props of a map, of which only those near the camera are shown.</summary>
internal sealed class StreamedProps
{
    private const float showRange = 16;
    private const int LoadedAtOnce = 10;

    /// <summary>The pool of prop objects, which return to it only when the map is left. The shared pools would keep them even then.</summary>
    private readonly GameObjectPool pool = new(null, DisableMode.Disable, -1);
    private readonly TaskQueuedScheduler queue;
    private readonly MapPrefabTask[] props;
    private readonly List<MapPrefabTask> waitingLoadPrefab = [];

    /// <summary>Creates the props of a map. None is loaded before <see cref="ShowAround"/>.</summary>
    /// <param name="mapRoot">The root object of the map. It contains the parent objects of the props.</param>
    public StreamedProps(IEnumerable<MapConfig> configs, GameObject mapRoot, TaskQueuedScheduler queue)
    {
        (this.queue, queue.maxTaskCount) = (queue, LoadedAtOnce);
        props = [.. configs.Select(config => new MapPrefabTask(config, mapRoot, pool))];
    }

    /// <summary>Hides props that are now too far from a position, and shows those nearby. Loads the nearest first. Heights are ignored.</summary>
    public void ShowAround(Vector3 place)
    {
        foreach (var prop in props)
        {
            prop.mapConfig.distance = Vector3.Distance(place with { Y = 0 }, prop.Position with { Y = 0 });
            bool isNear = prop.mapConfig.distance <= showRange;
            if (isNear && !prop.IsShown) waitingLoadPrefab.Add(prop);
            else if (!isNear && prop.IsShown) prop.Show(false);
        }

        waitingLoadPrefab.Sort(static (one, other) => one.mapConfig.distance.CompareTo(other.mapConfig.distance));
        foreach (var prop in waitingLoadPrefab)
        {
            prop.Show(true);
            if (prop.IsAskedFor) continue;
            prop.IsAskedFor = true;
            queue.PushTask(prop, null, _ => prop.Place());
        }

        waitingLoadPrefab.Clear();
    }

    public void Destroy()
    {
        queue.OrNull()?.StopAllTask();
        foreach (var prop in props) prop.Destroy();
        pool.Dispose();
    }

    /// <summary>A prop of the map, and the task that loads it when it is first needed.</summary>
    private sealed class MapPrefabTask(MapConfig config, GameObject mapRoot, GameObjectPool pool) : PrefabLoadTask(config.prefabPath, config.name, pool)
    {
        public MapConfig mapConfig => config;

        /// <summary>The position of the prop in the world.</summary>
        public Vector3 Position { get; } = FindPosition(config, mapRoot);

        public bool IsShown { get; private set; }

        public bool IsAskedFor { get; set; }

        public void Show(bool shown)
        {
            IsShown = shown;
            modelObj.OrNull()?.SetActive(shown);
        }

        public void Place()
        {
            if (modelObj is not { } made)
            {
                GameLog.Log(LogTexts.ResourceNotLoaded);
                return;
            }

            made.Name = config.name;
            made.Transform.SetParent(mapRoot.OrNull()?.Transform.Find(config.objPath), keepWorldPlacement: false);
            made.Transform.LocalPosition = config.pos;
            made.Transform.LocalRotation = config.rotation;
            made.Transform.LocalScale = config.scale;
            made.SetActive(IsShown);
        }

        private static Vector3 FindPosition(MapConfig config, GameObject mapRoot)
        {
            if (mapRoot.Transform.Find(config.objPath) is { } parent) return parent.TransformPoint(config.pos);
            if (config.objPath.Length > 0) MissingNames.Report("child object", config.objPath, mapRoot.Name);
            return config.pos;
        }
    }
}
