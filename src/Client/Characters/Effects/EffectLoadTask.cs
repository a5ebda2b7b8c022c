using Framework;
using KX.Utility;

namespace KX.Game;

/// <summary>Loads the object of an effect in the background. It stays inactive until the effect has placed it.</summary>
public class EffectLoadTask(string bundlePath, string assetName) : PrefabLoadTask(bundlePath, assetName, null)
{
    /// <summary>Called when the task is destroyed before its effect has ended, for example with the entity's model.</summary>
    internal Action? Dropped { get; set; }

    public override bool Update()
    {
        bool isDone = base.Update();
        modelObj.OrNull()?.SetActive(false);
        return isDone;
    }

    public override void Destroy()
    {
        base.Destroy();
        Dropped?.Invoke();
    }

    protected override BaseRequest Ask(GameObjectPool pool) =>
        pool.InstantiateAsync(bundlePath, pool.root, worldPositionStays: false, ResourceManager.DefaultCacheTime);
}
