using System.Collections;
using Addons.Pooling;
using Engine.Assets;
using Framework;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Manager;

// Copies of templates, many of which are used again and again.
public partial class UIManager
{
    public void InitUIPool()
    {
        parts.Start(uiRootCanvas.Transform);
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
    [Exposed] public TemplatePool? NewUIPrefabPool(string path, int preloadAmount, int cullMaxPerPass, int limitAmount) => parts.Create(path, preloadAmount, limitAmount);

    /// <summary>Gives a copy of a template by its path, out of its pool if there is one.</summary>
    /// <param name="batch">Without a meaning any more.</param>
    [Exposed]
    public GameObject? Instantiate(string path, bool batch, bool active)
    {
        var copy = parts.Make(path);
        if (copy && active) copy.SetActive(true);
        return copy;
    }

    /// <summary>Copies a template that somebody else holds.</summary>
    [Exposed] public GameObject? InsObj(GameObject? template) => InterfacePool.Copy(template);

    /// <summary>Gives an object back to its pool, once, or destroys it.</summary>
    [Exposed] public void Destroy(GameObject? go) => parts.Release(go);

    // ---- By name ---------------------------------------------------------------------------------------------

    /// <summary>Keeps copies of a template ready under a name, for lists and the like.</summary>
    [Exposed] public void CacheItem(string name, GameObject? template, int count) => CacheItem(name, template, count, null);

    [Exposed] public void CacheItem(string name, GameObject? template, int count, int cullMaxPerPass) => CacheItem(name, template, count, null);

    [Exposed] public void CacheItem(string name, BaseRequest request, int count) => CacheItem(name, request.gameObject, count, request);

    [Exposed] public void CacheItem(string name, BaseRequest request, int count, int cullMaxPerPass) => CacheItem(name, request.gameObject, count, request);

    [Exposed] public GameObject? SpawnItem(string name, Transform parent) => parts.Spawn(name, parent);

    [Exposed] public void DespawnItem(GameObject? go) => parts.Despawn(go);

    private void CacheItem(string name, GameObject? template, int count, BaseRequest? request)
    {
        if (!parts.TryCreate(name, template, request, count)) GameLog.LogWarning(TAG, $"Cache item {name} failed!");
    }

    // ---- Templates and components ----------------------------------------------------------------------------

    /// <summary>Gives an effect for the interface, to be copied. It stays loaded as long as the panel is there.</summary>
    [Exposed] public GameObject? LoadUIEffect(UIView view, string name) => LoadPrefab(view, $"Effect/prefabs/ui/{name}.prefab");

    [Exposed] public GameObject? LoadUIItem(UIView view, string name) => LoadPrefab(view, Facade.GetManager<ResourcesManager>().handler.GetPanelBundleName(name));

    /// <summary>Adds a component of the game by the name of its class, if that is one which scripts may use.</summary>
    [Exposed]
    public void AddComponent(string className, GameObject go)
    {
        if (ExposedComponents.Find(className) is { } type) go.AddComponent(type);
        else GameLog.LogError(TAG, $"Scripts can't add a {className} by its name.");
    }

    private static GameObject? LoadPrefab(UIView view, string path)
    {
        var request = Facade.GetManager<ResourcesManager>().LoadAsset(path);
        DisposeOnDestroy.Add(view.GameObject, request);
        if (!request.gameObject) GameLog.LogError($"load error! path: {path}");
        return request.gameObject;
    }

    // ---- For developers --------------------------------------------------------------------------------------

    /// <summary>Destroys the copies that wait. Their templates stay known.</summary>
    [Exposed] public void DebugFreeUIPool() => parts.DestroyWaiting();

    [Exposed]
    public void DebugUIPool()
    {
        foreach (var (name, waiting) in parts.Waiting) GameLog.Log(TAG, $"{name} {waiting}");
    }
}
