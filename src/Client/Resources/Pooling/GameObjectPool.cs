using KX.Utility;

namespace Framework;

/// <summary>Hands out objects made from templates, takes them back, and gives them to the next one who wants the same.</summary>
[Exposed]
public class GameObjectPool : IDisposable
{
    public static readonly Vector3 INVALID_POSITION = new(-100000);

    private readonly string? rootName;
    private readonly DisableMode disableMode;
    private readonly Dictionary<string, List<BaseRequest>> requests = [];
    private Transform? home;

    /// <param name="rootName">The name of the object below which the others wait; without one they wait where they are.</param>
    [Exposed]
    public GameObjectPool(string? rootName, DisableMode disableMode, float cacheTime)
    {
        this.rootName = rootName;
        this.disableMode = disableMode;
        this.cacheTime = cacheTime;
    }

    /// <summary>Seconds for which an object waits to be used again; for ever when negative.</summary>
    [Exposed] public float cacheTime { get; set; }

    /// <summary>The objects that wait, by the paths of their templates; the last one is the next to go.</summary>
    public IReadOnlyDictionary<string, List<BaseRequest>> name2Requests => requests;

    [Exposed]
    public Transform? root
    {
        get
        {
            if (!home && !string.IsNullOrEmpty(rootName)) home = MakeRoot(rootName);
            return home;
        }
    }

    // ---- Taking ----------------------------------------------------------------------------------------------

    [Exposed]
    public GameObject? Instantiate(string path, Transform? parent, bool worldPositionStays, float cacheTime) =>
        ObjectOf(Peek(path, parent, worldPositionStays) ?? Make(InstantiateTask.Create(path, parent, worldPositionStays, cacheTime), async: false));

    [Exposed]
    public GameObject? Instantiate(string path, Vector3 position, Quaternion rotation, Transform? parent, float cacheTime) =>
        ObjectOf(Peek(path, position, rotation, parent) ?? Make(InstantiateTask.Create(path, position, rotation, parent, cacheTime), async: false));

    [Exposed]
    public BaseRequest InstantiateAsync(string path, Transform? parent, bool worldPositionStays, float cacheTime) =>
        Peek(path, parent, worldPositionStays) ?? Make(InstantiateTask.Create(path, parent, worldPositionStays, cacheTime), async: true);

    [Exposed]
    public BaseRequest InstantiateAsync(string path, Vector3 position, Quaternion rotation, Transform? parent, float cacheTime)
    {
        using var scope = new FunctionProfiler.Scope("InstantiateAsync", path);
        return Peek(path, position, rotation, parent) ?? Make(InstantiateTask.Create(path, position, rotation, parent, cacheTime), async: true);
    }

    private static BaseRequest Make(InstantiateTask task, bool async)
    {
        task.Load(async);
        var request = new BaseRequest(task);
        task.SetRequest(request);
        return request;
    }

    /// <summary>A failed request is given back at once: it would keep its failed template from ever being tried again.</summary>
    private static GameObject? ObjectOf(BaseRequest request)
    {
        if (request.isError) request.Dispose();
        return request.gameObject;
    }

    private BaseRequest? Peek(string path, Transform? parent, bool worldPositionStays)
    {
        if (Peek(path) is not { } request) return null;
        var place = request.gameObject!.Transform;
        if (parent && worldPositionStays)
        {
            Place(place, place.LocalPosition, place.LocalRotation, parent);
            place.LocalScale = Mathx.DivideOrZero(place.LocalScale, parent.WorldScale);
        }

        Release(place, parent);
        return request;
    }

    private BaseRequest? Peek(string path, Vector3 position, Quaternion rotation, Transform? parent)
    {
        if (Peek(path) is not { } request) return null;
        var place = request.gameObject!.Transform;
        Place(place, position, rotation, parent);
        Release(place, parent);
        return request;
    }

    private BaseRequest? Peek(string path)
    {
        if (!requests.TryGetValue(path, out var waiting)) return null;
        while (waiting.Count > 0)
        {
            var request = waiting[^1];
            waiting.RemoveAt(waiting.Count - 1);

            // It may have gone with the scene in which it waited.
            if (request.gameObject is not { } found) continue;
            Enable(found);
            return ((InstantiateTask)request.task!).HandOn();
        }

        return null;
    }

    /// <summary>Sets the place in the world that the object will have below its parent: it must not awake where it was last.</summary>
    private static void Place(Transform place, Vector3 position, Quaternion rotation, Transform? parent)
    {
        place.LocalPosition = parent ? parent.InverseTransformPoint(position) : position;
        place.LocalRotation = parent ? Quaternion.Conjugate(parent.Rotation) * rotation : rotation;
    }

    /// <summary>Without a parent the object belongs to the active scene, like a new one.</summary>
    private void Release(Transform place, Transform? parent)
    {
        if (parent && parent == home) return;
        place.SetParent(parent.OrNull(), keepWorldPlacement: false);
        if (!parent) Scenes.Move(place.GameObject, Scenes.Active);
    }

    // ---- Giving back -----------------------------------------------------------------------------------------

    [Exposed]
    public void Recycle(GameObject? go)
    {
        if (ResourceManager.quitting || !go) return;
        if (FindRequest(go) is { } request) Recycle(request);
        else EngineObject.Destroy(go);
    }

    [Exposed]
    public void Recycle(BaseRequest request)
    {
        if (ResourceManager.quitting) return;
        if (request is { isDone: true, isError: false, task: not InstantiateTask }) return;
        if (request is not { isError: false, gameObject: { } go, task: InstantiateTask task })
        {
            request.Dispose();
        }
        else if (!task.IsPooled)
        {
            // Whoever hears of it may give it back as well.
            task.IsPooled = true;
            PoolReturnListener.RaiseReleased(go);
            Disable(go);
            if (go.GetComponentInChildren<IGameObjectPoolDontRecycle>(includeInactive: true) is not null)
            {
                // At once: whatever follows a part of it must not see it wait here.
                EngineObject.DestroyNow(go);
                return;
            }

            if (!requests.TryGetValue(task.FullPath, out var waiting)) requests.Add(task.FullPath, waiting = []);
            waiting.Add(request);
            task.recycleTime = Time.GameTime;
        }
    }

    /// <summary>The request with which a pool made an object; null for any other object.</summary>
    [Exposed]
    public BaseRequest? FindRequest(GameObject go) =>
        go.GetComponent<DisposeOnDestroy>().OrNull()?.Find<BaseRequest>(static request => request.task is InstantiateTask);

    // ---- Tidying ---------------------------------------------------------------------------------------------

    [Exposed]
    public void Update()
    {
        if (cacheTime >= 0) Clear(cacheTime);
    }

    /// <summary>Destroys what has waited for so many seconds.</summary>
    [Exposed]
    public void Clear(float time)
    {
        if (ResourceManager.quitting) return;
        foreach (var waiting in requests.Values)
        {
            for (int i = waiting.Count - 1; i >= 0; i--)
            {
                if (waiting[i].task is InstantiateTask task && Time.GameTime < task.recycleTime + time) continue;
                EngineObject.Destroy(waiting[i].gameObject);
                waiting.RemoveAt(i);
            }
        }
    }

    [Exposed]
    public void Clear()
    {
        if (ResourceManager.quitting) return;
        foreach (var waiting in requests.Values)
            for (int i = waiting.Count - 1; i >= 0; i--) EngineObject.Destroy(waiting[i].gameObject);
        requests.Clear();
    }

    [Exposed]
    public void Dispose()
    {
        Clear();
        GC.SuppressFinalize(this);
    }

    // ---- Out of sight and back -------------------------------------------------------------------------------

    private void Disable(GameObject go)
    {
        var home = root;
        if (home) go.Transform.SetParent(home, keepWorldPlacement: false);
        else Hide(go);
    }

    private void Enable(GameObject go)
    {
        if (home) return;
        switch (disableMode)
        {
            case DisableMode.Disable:
                go.SetActive(true);
                break;
            case DisableMode.Position:
                go.Transform.LocalPosition = default;
                break;
            case DisableMode.Scale:
                go.Transform.LocalScale = Vector3.One;
                break;
        }
    }

    private void Hide(GameObject go)
    {
        switch (disableMode)
        {
            case DisableMode.Disable:
                go.SetActive(false);
                break;
            case DisableMode.Position:
                go.Transform.LocalPosition = INVALID_POSITION;
                break;
            case DisableMode.Scale:
                go.Transform.LocalScale = default;
                break;
        }
    }

    private Transform MakeRoot(string name)
    {
        var home = new GameObject(name);
        GameObject.KeepAcrossScenes(home);
        Hide(home);
        return home.Transform;
    }
}
