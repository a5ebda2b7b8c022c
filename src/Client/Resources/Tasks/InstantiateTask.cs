using System.Collections;
using KX.Utility;

namespace Framework;

/// <summary>Loads a template and makes an object from it. It lives as long as that object.</summary>
public abstract class InstantiateTask : BaseTask
{
    /// <summary>How many objects this frame has made from tasks that can wait.</summary>
    public static int currentInstantiate;

    /// <summary>The path of a part of the template, when only that is wanted.</summary>
    public string? subModel;

    /// <summary>What the object is put below; null for the top of the scene.</summary>
    public Transform? parent;

    public float cacheTime;

    /// <summary>Keeps the template.</summary>
    public BaseRequest? assetRequest;

    /// <summary>Game time at which a pool took the object back last.</summary>
    public double recycleTime;

    private BaseRequest? instantiateRequest;

    /// <summary>What was asked for, part included: under this a pool finds the object again.</summary>
    internal string FullPath { get; private set; } = "";

    /// <summary>The object waits in a pool.</summary>
    internal bool IsPooled { get; set; }

    public static InstantiateTask Create(string path, Transform? parent, bool worldPositionStays, float cacheTime) =>
        new InstantiateTask1 { parent = parent, worldPositionStays = worldPositionStays }.Init(path, cacheTime);

    public static InstantiateTask Create(string path, Vector3 position, Quaternion rotation, Transform? parent, float cacheTime) =>
        new InstantiateTask2 { position = position, rotation = rotation, parent = parent }.Init(path, cacheTime);

    /// <summary>Takes over the request that is the only one to hold the task. It goes with the object.</summary>
    public void SetRequest(BaseRequest request)
    {
        instantiateRequest = request;
        DisposeOnDestroy.Add(request.gameObject, request);
        Release();
    }

    /// <summary>Makes the request of the next owner. The last one may still have his, and let go of it when he likes.</summary>
    internal BaseRequest HandOn()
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
        // The pool knows its object by this task alone.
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
            SetError("its parent is gone");
            return;
        }

        var made = InstantiatePrefab(prefab);
        if (refCount == 0)
        {
            // What awoke in it has disposed of the request.
            EngineObject.Destroy(made);
            return;
        }

        if (instantiateRequest is not null) DisposeOnDestroy.Add(made, instantiateRequest);
        SetDone(made);
    }

    private GameObject? GetPrefab()
    {
        var template = assetRequest?.gameObject;
        return subModel is null || !template ? template : template.Transform.Find(subModel).OrNull()?.GameObject;
    }
}

/// <summary>Puts the object below a parent.</summary>
public sealed class InstantiateTask1 : InstantiateTask
{
    public bool worldPositionStays;

    protected override GameObject InstantiatePrefab(GameObject prefab) => GameObject.Instantiate(prefab, parent, worldPositionStays);
}

/// <summary>Puts the object at a place in the world.</summary>
public sealed class InstantiateTask2 : InstantiateTask
{
    public Vector3 position;
    public Quaternion rotation;

    protected override GameObject InstantiatePrefab(GameObject prefab) => GameObject.Instantiate(prefab, position, rotation, parent);
}
