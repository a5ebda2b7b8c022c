using KX.Utility;

namespace DynamicScene;

/// <summary>A group of scene objects, found by a key. Raises events when one of the objects gets or loses its game object.</summary>
public sealed class SceneObjectGroup : Behaviour
{
    /// <summary>The references of <see cref="sceneObjectIDList"/> whose objects were found, and those for which a search has failed.</summary>
    private readonly HashSet<SceneObjectParameter> found = [], missing = [];

    public string groupKey = "";
    public List<SceneObjectParameter> sceneObjectIDList = [];

    public event Action<SceneObjectGroup, SceneObject>? onObjectLoaded;

    public event Action<SceneObjectGroup, SceneObject>? onReleaseObject;

    /// <summary>The objects that were found so far.</summary>
    public List<SceneObject> sceneObjectList { get; } = [];

    protected override void OnFirstFrame() => SceneObjectGroupManager.Instance.OrNull()?.Register(this);

    protected override void OnFrame()
    {
        if (found.Count == sceneObjectIDList.Count || (GetComponent<Example>() ?? Example.instance.OrNull()) is not { } level) return;
        foreach (var wanted in sceneObjectIDList)
        {
            if (found.Contains(wanted)) continue;
            if (level.FindSceneObjectByInfo(wanted.id, wanted.postion) is not { } thing)
            {
                if (missing.Add(wanted)) MissingNames.Report("scene object", $"{wanted.id}", level.data.OrNull()?.Name ?? level.GameObject.Name);
                continue;
            }

            found.Add(wanted);
            thing.RegisitOnLoaded(loaded => onObjectLoaded?.Invoke(this, loaded));
            thing.RegisitOnReleased(released => onReleaseObject?.Invoke(this, released));
            sceneObjectList.Add(thing);
        }
    }

    protected override void OnDestroy()
    {
        SceneObjectGroupManager.Instance.OrNull()?.Remove(this);
        foreach (var thing in sceneObjectList)
        {
            thing.UnregisitOnLoaded();
            thing.UnregisitOnReleased();
        }
    }
}

/// <summary>A reference to a scene object: its id, and any position in its grid cell.</summary>
[Record]
public sealed class SceneObjectParameter
{
    public int id;
    public Vector3 postion;
}

/// <summary>The registry of scene object groups, by their key.</summary>
public sealed class SceneObjectGroupManager : Behaviour
{
    private readonly Dictionary<string, SceneObjectGroup> groupMap = [];

    public static SceneObjectGroupManager? Instance { get; private set; }

    public SceneObjectGroup? FindGroup(string groupID) => groupMap.GetValueOrDefault(groupID);

    internal void Register(SceneObjectGroup group)
    {
        if (groupMap.TryAdd(group.groupKey, group)) return;
        GameLog.LogError("Group keys conflicted!Click error messages below to select conflicted group!");
        GameLog.LogError($"Registered group, gameObject:[{groupMap[group.groupKey].GameObject.Name}],key:[{group.groupKey}]");
        GameLog.LogError($"Register failed group, gameObject:[{group.GameObject.Name}],key:[{group.groupKey}]");
    }

    internal void Remove(SceneObjectGroup group)
    {
        if (groupMap.GetValueOrDefault(group.groupKey) == group) groupMap.Remove(group.groupKey);
    }

    protected override void OnAdded() => Instance = this;

    protected override void OnDestroy()
    {
        if (ReferenceEquals(Instance, this)) Instance = null;
    }
}
