using KX.Core;
using KX.Utility;

namespace DynamicScene;

/// <summary>Shows scene objects by pooled game objects, with a pool for each type.</summary>
public sealed class SceneLoadHungry : SceneLoadBase
{
    private readonly Dictionary<int, (Queue<GameObject> Ready, GameObject? Template)> pools = [];
    private readonly HashSet<int> missing = [];
    private Transform? parent;

    /// <summary>Creates the pools of game objects that show the scene objects, one for each type.</summary>
    /// <param name="kinds">The game objects for each type of scene object.</param>
    /// <param name="parent">The parent of all shown game objects.</param>
    public void CacheInit(IEnumerable<StaticObjects> kinds, Transform parent)
    {
        this.parent = parent;
        foreach (var kind in kinds) pools[kind.groupId] = (new Queue<GameObject>(kind.list.OfType<GameObject>()), kind.template);
    }

    public override void Dispose()
    {
        base.Dispose();
        pools.Clear();
        missing.Clear();
        parent = null;
    }

    protected override bool OnShow(SceneObject thing)
    {
        if (!thing.LoadPrefab) thing.LoadPrefab = RentGameObject(thing.TargetInfo.groupId);
        if (thing.LoadPrefab) thing.OnShow(parent);
        else if (missing.Add(thing.TargetInfo.groupId)) GameLog.LogError($"{LogTexts.StillNotFound}{thing.TargetInfo.groupId}");
        return thing.LoadPrefab;
    }

    protected override void OnHide(SceneObject thing)
    {
        if (thing.LoadPrefab.OrNull() is { } shown && pools.TryGetValue(thing.TargetInfo.groupId, out var pool))
        {
            shown.SetActive(false);
            pool.Ready.Enqueue(shown);
        }

        (thing.LoadPrefab, thing.Weight) = (null, 0);
    }

    private GameObject? RentGameObject(int kind)
    {
        if (!pools.TryGetValue(kind, out var pool)) return null;
        if (pool.Ready.Count == 0 && Leaving.FirstOrDefault(thing => thing.TargetInfo.groupId == kind && thing.LoadPrefab) is { } leaving)
        {
            (leaving.Flag, leaving.ProcessFlag) = (CreateFlag.None, CreatingProcessFlag.None);
            OnHide(leaving);
        }

        if (pool.Ready.TryDequeue(out var ready)) return ready;
        return pool.Template ? GameObject.Instantiate(pool.Template!) : null;
    }
}
