using System.Collections;
using KX.Utility;

namespace Framework;

/// <summary>A task that loads a prefab and instantiates it. Destroying the instance ends the task, too.</summary>
public abstract class InstantiateTask : BaseTask
{
    /// <summary>The number of objects that asynchronous tasks have instantiated in this frame.</summary>
    public static int currentInstantiate;

    /// <summary>The path of the child to instantiate; null for the whole prefab.</summary>
    public string? subModel;

    /// <summary>The parent of the instance; null for the root of the scene.</summary>
    public Transform? parent;

    public float cacheTime;

    /// <summary>The request for the prefab, held until the instance is destroyed or its own request is disposed of.</summary>
    public BaseRequest? assetRequest;

    /// <summary>Game time at which the instance was last returned to its pool.</summary>
    public double recycleTime;

    private BaseRequest? instantiateRequest;

    /// <summary>The requested path with that of the child, "lamp.prefab:bulb": the key of the instance in a pool.</summary>
    internal string FullPath { get; private set; } = "";

    /// <summary>Whether the instance is in a pool.</summary>
    internal bool IsPooled { get; set; }

    public static InstantiateTask Create(string path, Transform? parent, bool worldPositionStays, float cacheTime) =>
        new InstantiateTask1 { parent = parent, worldPositionStays = worldPositionStays }.Init(path, cacheTime);

    public static InstantiateTask Create(string path, Vector3 position, Quaternion rotation, Transform? parent, float cacheTime) =>
        new InstantiateTask2 { position = position, rotation = rotation, parent = parent }.Init(path, cacheTime);

    /// <summary>Makes a request the only owner of the task. The request is disposed of when the instance is destroyed.</summary>
    public void SetRequest(BaseRequest request)
    {
        instantiateRequest = request;
        DisposeOnDestroy.Add(request.gameObject, request);
        Release();
    }

    /// <summary>Creates a request for the next user of a pooled instance, and disposes of that of the previous user.</summary>
    internal BaseRequest CreateNextRequest()
    {
        IsPooled = false;
        var next = new BaseRequest(this);
        DisposeOnDestroy.Exchange((GameObject)res!, instantiateRequest!, next);
        return instantiateRequest = next;
    }

    public override IEnumerator LoadAsync()
    {
        assetRequest = IsUrgent
            ? ResourceManager.LoadAsset(path, typeof(GameObject), cacheTime)
            : ResourceManager.LoadAssetAsync(path, typeof(GameObject), cacheTime);
        yield return assetRequest;
        if (assetRequest.isError)
        {
            SetError(assetRequest.error);
            yield break;
        }

        while (!IsUrgent && !CheckInstantiateCount()) yield return null;
        Instantiate();
    }

    public override void Destroy()
    {
        // A pooled instance can't be found without this task.
        if (IsPooled) EngineObject.Destroy(res as GameObject);
        base.Destroy();
        assetRequest?.Dispose();
        assetRequest = null;
        instantiateRequest = null;
    }

    protected abstract GameObject InstantiatePrefab(GameObject prefab);

    private InstantiateTask Init(string path, float cacheTime)
    {
        int colon = path.IndexOf(':');
        FullPath = path;
        this.path = colon < 0 ? path : path[..colon];
        subModel = colon < 0 ? null : path[(colon + 1)..];
        this.cacheTime = cacheTime;
        return this;
    }

    private static bool CheckInstantiateCount() => currentInstantiate < ResourceManager.maxInstantiatePerFrame && ++currentInstantiate > 0;

    private void Instantiate()
    {
        if (GetPrefab() is not { } prefab)
        {
            SetError("asset not exist");
            return;
        }

        if (parent is { IsDestroyed: true })
        {
            SetError("its parent was destroyed");
            return;
        }

        var instance = InstantiatePrefab(prefab);
        if (refCount == 0)
        {
            // A component of the new instance has disposed of the request.
            EngineObject.Destroy(instance);
            return;
        }

        if (instantiateRequest is not null) DisposeOnDestroy.Add(instance, instantiateRequest);
        SetDone(instance);
    }

    private GameObject? GetPrefab()
    {
        var template = assetRequest?.gameObject;
        return subModel is null || !template ? template : template.Transform.Find(subModel).OrNull()?.GameObject;
    }
}

/// <summary>Instantiates a prefab with its own position and rotation, below a parent if there is one.</summary>
public sealed class InstantiateTask1 : InstantiateTask
{
    public bool worldPositionStays;

    protected override GameObject InstantiatePrefab(GameObject prefab) => GameObject.Instantiate(prefab, parent, worldPositionStays);
}

/// <summary>Instantiates a prefab at a world position, below a parent if there is one.</summary>
public sealed class InstantiateTask2 : InstantiateTask
{
    public Vector3 position;
    public Quaternion rotation;

    protected override GameObject InstantiatePrefab(GameObject prefab) => GameObject.Instantiate(prefab, position, rotation, parent);
}
