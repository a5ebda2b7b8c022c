using KX.Utility;

namespace Framework;

/// <summary>A pool of game objects, keyed by the path of their prefab.</summary>
[Exposed]
public class GameObjectPool : IDisposable
{
    public static readonly Vector3 INVALID_POSITION = new(-100000);

    private readonly string? rootName;
    private readonly DisableMode disableMode;
    private readonly Dictionary<string, List<BaseRequest>> requests = [];
    private Transform? rootTransform;

    /// <summary>Creates an empty pool.</summary>
    /// <param name="rootName">The name of the parent object for all pooled objects. If null or empty, they keep their own parent.</param>
    /// <param name="cacheTime">Seconds after which <see cref="Update"/> destroys an unused object; never when negative.</param>
    [Exposed]
    public GameObjectPool(string? rootName, DisableMode disableMode, float cacheTime)
    {
        this.rootName = rootName;
        this.disableMode = disableMode;
        this.cacheTime = cacheTime;
    }

    /// <summary>Seconds after which <see cref="Update"/> destroys an unused object; never when negative.</summary>
    [Exposed] public float cacheTime { get; set; }

    /// <summary>The requests of the pooled objects, by the path of their prefab. The last one of a list is rented first.</summary>
    public IReadOnlyDictionary<string, List<BaseRequest>> name2Requests => requests;

    [Exposed]
    public Transform? root
    {
        get
        {
            if (!rootTransform && !string.IsNullOrEmpty(rootName)) rootTransform = CreateRoot(rootName);
            return rootTransform;
        }
    }

    // ---- Renting ---------------------------------------------------------------------------------------------

    /// <summary>Returns a pooled instance of a prefab, or a new one; null when there is no such prefab.</summary>
    /// <param name="cacheTime">Seconds to keep the prefab after its last use; -1 for the default of all assets.</param>
    [Exposed]
    public GameObject? Instantiate(string path, Transform? parent, bool worldPositionStays, float cacheTime) =>
        ObjectOf(Rent(path, parent, worldPositionStays) ?? Create(InstantiateTask.Create(path, parent, worldPositionStays, cacheTime), async: false));

    /// <inheritdoc cref="Instantiate(string, Transform?, bool, float)"/>
    [Exposed]
    public GameObject? Instantiate(string path, Vector3 position, Quaternion rotation, Transform? parent, float cacheTime) =>
        ObjectOf(Rent(path, position, rotation, parent) ?? Create(InstantiateTask.Create(path, position, rotation, parent, cacheTime), async: false));

    /// <summary>Like <see cref="Instantiate(string, Transform?, bool, float)"/>, but asynchronous.</summary>
    /// <param name="cacheTime">Seconds to keep the prefab after its last use; -1 for the default of all assets.</param>
    [Exposed]
    public BaseRequest InstantiateAsync(string path, Transform? parent, bool worldPositionStays, float cacheTime) =>
        Rent(path, parent, worldPositionStays) ?? Create(InstantiateTask.Create(path, parent, worldPositionStays, cacheTime), async: true);

    /// <inheritdoc cref="InstantiateAsync(string, Transform?, bool, float)"/>
    [Exposed]
    public BaseRequest InstantiateAsync(string path, Vector3 position, Quaternion rotation, Transform? parent, float cacheTime)
    {
        using var scope = new FunctionProfiler.Scope("InstantiateAsync", path);
        return Rent(path, position, rotation, parent) ?? Create(InstantiateTask.Create(path, position, rotation, parent, cacheTime), async: true);
    }

    private static BaseRequest Create(InstantiateTask task, bool async)
    {
        task.Load(async);
        var request = new BaseRequest(task);
        task.SetRequest(request);
        return request;
    }

    /// <summary>Returns the object of a request. After an error, returns null and disposes of the request, which would keep a bundle open.</summary>
    private static GameObject? ObjectOf(BaseRequest request)
    {
        if (request.isError) request.Dispose();
        return request.gameObject;
    }

    private BaseRequest? Rent(string path, Transform? parent, bool worldPositionStays)
    {
        if (Rent(path) is not { } request) return null;
        var transform = request.gameObject!.Transform;
        if (parent && worldPositionStays)
        {
            SetWorldPlacement(transform, transform.LocalPosition, transform.LocalRotation, parent);
            transform.LocalScale = Mathx.DivideOrZero(transform.LocalScale, parent.WorldScale);
        }

        MoveOutOfPool(transform, parent);
        return request;
    }

    private BaseRequest? Rent(string path, Vector3 position, Quaternion rotation, Transform? parent)
    {
        if (Rent(path) is not { } request) return null;
        var transform = request.gameObject!.Transform;
        SetWorldPlacement(transform, position, rotation, parent);
        MoveOutOfPool(transform, parent);
        return request;
    }

    private BaseRequest? Rent(string path)
    {
        if (!requests.TryGetValue(path, out var pooled)) return null;
        while (pooled.Count > 0)
        {
            var request = pooled[^1];
            pooled.RemoveAt(pooled.Count - 1);

            // The object may have been destroyed with the scene in which it was pooled.
            if (request.gameObject is not { } found) continue;
            Enable(found);
            return ((InstantiateTask)request.task!).CreateNextRequest();
        }

        return null;
    }

    /// <summary>
    /// Sets where an object will be in the world once it has its parent. Called before the object gets the parent, which may activate it.
    /// </summary>
    private static void SetWorldPlacement(Transform transform, Vector3 position, Quaternion rotation, Transform? parent)
    {
        transform.LocalPosition = parent ? parent.InverseTransformPoint(position) : position;
        transform.LocalRotation = parent ? Quaternion.Conjugate(parent.Rotation) * rotation : rotation;
    }

    /// <summary>Moves a rented object to its parent. Without one it joins the active scene, like a new object.</summary>
    private void MoveOutOfPool(Transform transform, Transform? parent)
    {
        if (parent && parent == rootTransform) return;
        transform.SetParent(parent.OrNull(), keepWorldPlacement: false);
        if (!parent) Scenes.Move(transform.GameObject, Scenes.Active);
    }

    // ---- Returning -------------------------------------------------------------------------------------------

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
            // Set first, since a handler of the event may return the object as well.
            task.IsPooled = true;
            PoolReturnListener.RaiseReleased(go);
            Disable(go);
            if (go.GetComponentInChildren<IGameObjectPoolDontRecycle>(includeInactive: true) is not null)
            {
                // At once, so that components that follow a part of the object don't find it in the pool.
                EngineObject.DestroyNow(go);
                return;
            }

            IPooledComponent.NotifyReturned(go);
            if (!requests.TryGetValue(task.FullPath, out var pooled)) requests.Add(task.FullPath, pooled = []);
            pooled.Add(request);
            task.recycleTime = Time.GameTime;
        }
    }

    /// <summary>Returns the latest request for an instance from a pool; null for any other object.</summary>
    [Exposed]
    public BaseRequest? FindRequest(GameObject go) =>
        go.GetComponent<DisposeOnDestroy>().OrNull()?.Find<BaseRequest>(static request => request.task is InstantiateTask);

    // ---- Cleaning up -----------------------------------------------------------------------------------------

    [Exposed]
    public void Update()
    {
        if (cacheTime >= 0) Clear(cacheTime);
    }

    /// <summary>Destroys the objects that have been unused for a number of seconds.</summary>
    [Exposed]
    public void Clear(float time)
    {
        if (ResourceManager.quitting) return;
        foreach (var pooled in requests.Values)
        {
            for (int i = pooled.Count - 1; i >= 0; i--)
            {
                if (pooled[i].task is InstantiateTask task && Time.GameTime < task.recycleTime + time) continue;
                pooled[i].Dispose();
                pooled.RemoveAt(i);
            }
        }
    }

    /// <summary>
    /// Destroys all unused objects at the end of the frame. Releases their prefabs at once, so that <see cref="ResourceManager.ClearMemory"/> can
    /// unload them.
    /// </summary>
    [Exposed]
    public void Clear()
    {
        if (ResourceManager.quitting) return;
        foreach (var pooled in requests.Values)
            for (int i = pooled.Count - 1; i >= 0; i--) pooled[i].Dispose();
        requests.Clear();
    }

    [Exposed]
    public void Dispose()
    {
        Clear();
        GC.SuppressFinalize(this);
    }

    // ---- Hiding and showing ----------------------------------------------------------------------------------

    private void Disable(GameObject go)
    {
        if (root.OrNull() is { } parent) go.Transform.SetParent(parent, keepWorldPlacement: false);
        else Hide(go);
    }

    private void Enable(GameObject go)
    {
        if (rootTransform) return;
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

    private Transform CreateRoot(string name)
    {
        var container = new GameObject(name);
        GameObject.KeepAcrossScenes(container);
        Hide(container);
        return container.Transform;
    }
}
