using System.Collections;
using Addons.Pooling;
using Engine.Assets;
using Framework;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Manager;

// The part of the interface facade that creates copies of templates, many of them from object pools.
public partial class UIManager
{
    public void InitUIPool()
    {
        interfacePool.Start(uiRootCanvas.Transform);
        StartRoutine(StartPreloadUI());
    }

    /// <summary>Creates the object pools that the script "cfg/cfg_ui_pool" lists, and their first copies, one a frame.</summary>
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

    // ---- Pools by path ---------------------------------------------------------------------------------------

    /// <summary>
    /// Creates a pool for the template at a path, from which <see cref="Instantiate"/> then takes copies. Returns null when there is no
    /// such template, or when it already has a pool.
    /// </summary>
    /// <param name="cullMaxPerPass">Not used any more: surplus copies are destroyed at once.</param>
    /// <param name="limitAmount">The maximum number of unused copies.</param>
    [Exposed] public TemplatePool? NewUIPrefabPool(string path, int preloadAmount, int cullMaxPerPass, int limitAmount) => interfacePool.CreatePool(path, preloadAmount, limitAmount);

    /// <summary>Returns a copy of the template at a path, from its pool if there is one. Returns null when there is no such template.</summary>
    /// <param name="batch">Not used any more.</param>
    /// <param name="active">Whether to activate a copy whose template is inactive.</param>
    [Exposed]
    public GameObject? Instantiate(string path, bool batch, bool active)
    {
        var copy = interfacePool.GetCopy(path);
        if (copy && active) copy.SetActive(true);
        return copy;
    }

    /// <summary>Activates a template that is owned by the caller, and returns a copy without a parent.</summary>
    [Exposed] public GameObject? InsObj(GameObject? template) => InterfacePool.Copy(template);

    /// <summary>
    /// Returns a copy from <see cref="Instantiate"/> to its pool if it has one, and destroys any other object. Repeated calls have no effect.
    /// </summary>
    [Exposed] public void Destroy(GameObject? go) => interfacePool.Release(go);

    // ---- Pools by name ---------------------------------------------------------------------------------------

    /// <summary>
    /// Creates a pool for a template that is owned by the caller, such as a list entry. <see cref="SpawnItem"/> takes copies from the pool by its
    /// name.
    /// </summary>
    /// <param name="count">The number of copies that are created in advance; at least 1.</param>
    [Exposed] public void CacheItem(string name, GameObject? template, int count) => CacheItem(name, template, count, null);

    [Exposed] public void CacheItem(string name, GameObject? template, int count, int cullMaxPerPass) => CacheItem(name, template, count, null);

    [Exposed] public void CacheItem(string name, BaseRequest request, int count) => CacheItem(name, request.gameObject, count, request);

    [Exposed] public void CacheItem(string name, BaseRequest request, int count, int cullMaxPerPass) => CacheItem(name, request.gameObject, count, request);

    [Exposed] public GameObject? SpawnItem(string name, Transform parent) => interfacePool.Spawn(name, parent);

    [Exposed] public void DespawnItem(GameObject? go) => interfacePool.Despawn(go);

    private void CacheItem(string name, GameObject? template, int count, BaseRequest? request)
    {
        if (!interfacePool.TryCreatePool(name, template, request, count)) GameLog.LogWarning(TAG, $"Cache item {name} failed!");
    }

    // ---- Templates and components ----------------------------------------------------------------------------

    /// <summary>
    /// Returns the template of an interface effect, or null if there is none of this name. The template stays loaded until the panel is
    /// destroyed.
    /// </summary>
    /// <param name="view">The panel that uses the effect.</param>
    [Exposed] public GameObject? LoadUIEffect(UIView view, string name) => LoadPrefab(view, $"Effect/prefabs/ui/{name}.prefab");

    [Exposed] public GameObject? LoadUIItem(UIView view, string name) => LoadPrefab(view, Facade.GetManager<ResourcesManager>().handler.GetPanelBundleName(name));

    /// <summary>Adds a component by its class name. Logs an error for those that scripts can't use.</summary>
    [Exposed]
    public void AddComponent(string className, GameObject go)
    {
        if (ExposedComponents.Find(className) is { } type) go.AddComponent(type);
        else GameLog.LogError(TAG, $"Scripts can't add a component {className}: there is no such type, or it is not exposed to them.");
    }

    private static GameObject? LoadPrefab(UIView view, string path)
    {
        var request = Facade.GetManager<ResourcesManager>().LoadAsset(path);
        DisposeOnDestroy.Add(view.GameObject, request);
        if (!request.gameObject) GameLog.LogError($"load error! path: {path}");
        return request.gameObject;
    }

    // ---- For developers --------------------------------------------------------------------------------------

    /// <summary>Destroys the unused copies in all pools. The templates stay registered.</summary>
    [Exposed] public void DebugFreeUIPool() => interfacePool.DestroyWaiting();

    [Exposed]
    public void DebugUIPool()
    {
        foreach (var (name, waiting) in interfacePool.Waiting) GameLog.Log(TAG, $"{name} {waiting}");
    }
}
