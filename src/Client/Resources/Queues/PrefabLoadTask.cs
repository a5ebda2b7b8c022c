using Framework;
using KX.Utility;

namespace KX.Game;

/// <summary>A queued task that rents an instance of a prefab from a pool.</summary>
public class PrefabLoadTask : TaskBody
{
    private readonly GameObjectPool pool = ResourceManager.defaultPool;

    public PrefabLoadTask()
    {
    }

    public PrefabLoadTask(string bundlePath, string assetName, GameObjectPool? pool)
    {
        SetNames(bundlePath, assetName);
        if (pool is not null) this.pool = pool;
    }

    /// <summary>The instance; null while the prefab is loading, and when there is no such prefab.</summary>
    public GameObject? modelObj { get; set; }

    public virtual string assetName { get; set; } = "";

    public virtual string bundlePath { get; set; } = "";

    public BaseRequest? request { get; private set; }

    public override void Run() => request = Ask(pool);

    public override bool Update()
    {
        // A task that was destroyed while it ran must not block the ones behind it.
        if (request is null) return true;
        if (!request.isDone) return false;
        modelObj = request.gameObject;
        if (modelObj) modelObj.Transform.LocalPosition = default;
        else GameLog.LogError(request.error);
        return true;
    }

    public override void Destroy()
    {
        if (request is not null) pool.Recycle(request);
        request = null;
        modelObj = null;
    }

    /// <summary>
    /// Requests the instance, out of sight until <see cref="Update"/> moves it. The prefab stays loaded until
    /// <see cref="ResourceManager.ClearMemory"/>.
    /// </summary>
    protected virtual BaseRequest Ask(GameObjectPool pool) =>
        pool.InstantiateAsync(bundlePath, GameObjectPool.INVALID_POSITION, Quaternion.Identity, null, float.PositiveInfinity);

    private void SetNames(string bundlePath, string assetName) => (this.bundlePath, this.assetName) = (bundlePath, assetName);
}
