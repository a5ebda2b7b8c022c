using Framework;
using KX.Utility;

namespace KX.Game;

/// <summary>Gets one object made from a template, out of a pool.</summary>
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

    /// <summary>The object; null before, and when there is no such template.</summary>
    public GameObject? modelObj { get; set; }

    public virtual string assetName { get; set; } = "";

    public virtual string bundlePath { get; set; } = "";

    public BaseRequest? request { get; private set; }

    public override void Run() => request = Ask(pool);

    public override bool Update()
    {
        // Who gave the task up on the way must not hold up what comes after it.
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

    /// <summary>The object comes far away from all that is seen; whoever uses it gives it its place. Its template stays until memory is cleared.</summary>
    protected virtual BaseRequest Ask(GameObjectPool pool) =>
        pool.InstantiateAsync(bundlePath, GameObjectPool.INVALID_POSITION, Quaternion.Identity, null, float.PositiveInfinity);

    private void SetNames(string bundlePath, string assetName) => (this.bundlePath, this.assetName) = (bundlePath, assetName);
}
