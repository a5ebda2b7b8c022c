using System.Collections;
using Addons.Pooling;
using Framework;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Manager;

// Parts of the interface that are used again and again.
public partial class UIManager
{
    private const string PoolName = "UIPool";

    /// <summary>Where what waits to be used again hangs, below the root canvas.</summary>
    private Transform? uiPool;
    private SpawnPool? uiSpawnPool;

    public void InitUIPool()
    {
        uiPool = uiRootCanvas.Transform.Find(PoolName) ?? new GameObject(PoolName).Transform;
        uiPool.SetParent(uiRootCanvas.Transform, keepWorldPlacement: false);
        uiSpawnPool = uiPool.GameObject.GetOrAddComponent<SpawnPool>();
        StartRoutine(StartPreloadUI());
    }

    /// <summary>Makes the copies that the scripts want to have ready, one a frame.</summary>
    [Exposed]
    public IEnumerator StartPreloadUI()
    {
        if (Facade.GetManager<LuaManager>().DoFile("cfg/cfg_ui_pool") is not [LuaTable entries, ..]) yield break;
        for (int i = 1; i <= entries.Length; i++)
        {
            using var entry = entries.Get<LuaTable>(i)!;
            var pool = NewUIPrefabPool(entry.Get("fullPath", ""), entry.Get("preloadAmount", 1), entry.Get("cullMaxPerPass", 5), entry.Get("limitAmount", 100));
            while (pool is { IsReady: false }) yield return null;
        }
    }

    // ---- By path ---------------------------------------------------------------------------------------------

    /// <summary>Makes a pool for the template of a path. From then on <see cref="Instantiate"/> takes copies out of it.</summary>
    /// <param name="cullMaxPerPass">Without a meaning any more: what is too many goes at once.</param>
    /// <param name="limitAmount">More copies than this never wait.</param>
    [Exposed]
    public TemplatePool? NewUIPrefabPool(string path, int preloadAmount, int cullMaxPerPass, int limitAmount)
    {
        var request = Facade.GetManager<ResourcesManager>().LoadAsset(path);
        if (request.gameObject is not { } template)
        {
            GameLog.LogError($"加载不到这个Obj啊！！   预制体路径：{path}");
            request.Dispose();
            return null;
        }

        if (IsPooled(path))
        {
            GameLog.LogError($"已经有这个池子了，小傻瓜！  预制体路径：{path}");
            request.Dispose();
            return null;
        }

        return Preload(uiSpawnPool!.CreatePool(path, template, request), preloadAmount, limitAmount);
    }

    private bool IsPooled(string path) => uiSpawnPool && uiSpawnPool.HasPool(path);

    private GameObject TakeFromPool(string path)
    {
        var instance = uiSpawnPool!.Spawn(path);
        var mark = instance.GetOrAddComponent<UICacheMark>();
        (mark.path, mark.state) = (path, UIPoolState.Spawned);
        return instance;
    }

    private void GiveBack(GameObject instance, UICacheMark mark)
    {
        mark.ResetUI();
        uiSpawnPool!.Despawn(instance);
    }

    private TemplatePool Preload(TemplatePool pool, int amount, int limit)
    {
        pool.MostWaiting = limit;
        StartRoutine(pool.Preload(amount));
        return pool;
    }

    // ---- By name ---------------------------------------------------------------------------------------------

    /// <summary>Keeps copies of a template ready under a name, for lists and the like.</summary>
    [Exposed] public void CacheItem(string name, GameObject? template, int count) => CacheItem(name, template, count, null);

    [Exposed] public void CacheItem(string name, GameObject? template, int count, int cullMaxPerPass) => CacheItem(name, template, count, null);

    [Exposed] public void CacheItem(string name, BaseRequest request, int count) => CacheItem(name, request.gameObject, count, request);

    [Exposed] public void CacheItem(string name, BaseRequest request, int count, int cullMaxPerPass) => CacheItem(name, request.gameObject, count, request);

    [Exposed]
    public GameObject? SpawnItem(string name, Transform parent)
    {
        if (!IsPooled(name)) return null;
        var item = uiSpawnPool!.Spawn(name);
        item.Transform.SetParent(parent, keepWorldPlacement: false);
        item.Transform.LocalPosition = Vector3.Zero;
        item.Transform.LocalRotation = Quaternion.Identity;
        item.Transform.LocalScale = Vector3.One;
        return item;
    }

    [Exposed] public void DespawnItem(GameObject? go) => uiSpawnPool.OrNull()?.Despawn(go);

    private void CacheItem(string name, GameObject? template, int count, BaseRequest? request)
    {
        if (!template || !uiSpawnPool || IsPooled(name))
        {
            GameLog.LogWarning(TAG, $"Cache item {name} failed!");
            return;
        }

        template.Name = name;
        Preload(uiSpawnPool.CreatePool(name, template, request), Math.Max(count, 1), int.MaxValue);
    }

    // ---- For developers --------------------------------------------------------------------------------------

    /// <summary>Frees the pools of which nothing is in use.</summary>
    [Exposed] public void DebugFreeUIPool() => uiSpawnPool.OrNull()?.ClearUnusedPrefabPool();

    [Exposed]
    public void DebugUIPool()
    {
        foreach (var (path, waiting) in uiSpawnPool.OrNull()?.Waiting ?? []) GameLog.Log(TAG, $"{path} {waiting}");
    }
}
