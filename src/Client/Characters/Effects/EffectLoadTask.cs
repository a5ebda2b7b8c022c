using Framework;
using KX.Utility;

namespace KX.Game;

/// <summary>Gets the object of an effect while the game goes on. It sleeps in its pool until the effect has given it its place.</summary>
public class EffectLoadTask(string bundlePath, string assetName) : PrefabLoadTask(bundlePath, assetName, null)
{
    /// <summary>Hears when somebody else has given the task up.</summary>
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
