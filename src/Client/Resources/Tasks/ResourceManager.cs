using System.Collections;
using KX.Utility;

namespace Framework;

/// <summary>A facade for loading assets, bundles and scenes, and for pools of prefab instances.</summary>
[Exposed]
public static class ResourceManager
{
    /// <summary>A cache time argument that selects <see cref="defaultAssetCacheTime"/>.</summary>
    public const float DefaultCacheTime = -1;

    /// <summary>The file extension of bundles, with the dot.</summary>
    [Exposed] public static string bundleExt = "";

    /// <summary>Whether scripts run in an editor. Always false in the game.</summary>
    [Exposed] public static bool editorMode => false;

    /// <summary>Whether an editor loads assets from bundles, like the game. Always false in the game.</summary>
    [Exposed] public static bool loadBundleInEditor => false;

    /// <summary>The component that runs the routines of all loads.</summary>
    [Exposed] public static Behaviour? host;

    /// <summary>Seconds to keep an asset after its last use, unless the caller passes another time.</summary>
    [Exposed] public static float defaultAssetCacheTime { get; set; }

    /// <summary>The maximum number of prefabs that are instantiated asynchronously per frame. Synchronous calls are not limited.</summary>
    [Exposed] public static int maxInstantiatePerFrame = 10;

    /// <summary>Returns the path of a bundle's file for the name of the bundle.</summary>
    [Exposed] public static Func<string, string> getBundlePathFunc = static name => name;

    /// <summary>Whether the program is quitting, so that nothing needs to be released any more.</summary>
    [Exposed] public static bool quitting;

    private const float updatePoolInterval = 1;

    private static readonly Dictionary<string, GameObjectPool> poolsByName = [];
    private static readonly GameObjectPool mainPool = CreatePool("DefaultPool", root: true, DisableMode.Disable, cacheTime: -1);
    private static double updatePoolTime;

    /// <summary>Whether any asset is loading.</summary>
    [Exposed] public static bool isAssetLoading => AssetMananger.IsLoading;

    // ---- Life cycle ------------------------------------------------------------------------------------------

    /// <summary>Unloads what is unused, and loads the manifest of the bundles from the bundle with the given name.</summary>
    [Exposed]
    public static void Init(string bundleManifest)
    {
        BundleManager.UnloadManifests();
        ClearMemory();
        BundleManager.LoadManifest(bundleManifest);
    }

    /// <summary>Unloads unused assets and pooled objects after their cache time, and closes unused bundles. Called once per frame.</summary>
    [Exposed]
    public static void Update()
    {
        UpdatePools();
        BundleManager.Update();
        AssetMananger.Update();
    }

    /// <summary>Unloads unused assets and pooled objects, whatever their cache time, and closes unused bundles.</summary>
    [Exposed]
    public static void ClearMemory()
    {
        ClearPools();
        AssetMananger.ClearMemory();
        BundleManager.ClearMemory();
    }

    [Exposed]
    public static Routine StartCoroutine(IEnumerator routine) => host
        ? host.StartRoutine(routine)
        : throw new InvalidOperationException("Nothing can be loaded in the background before the resources manager is ready.");

    [Exposed] public static void StopCoroutine(Routine routine) => routine.Stop();

    // ---- Assets, bundles, scenes -----------------------------------------------------------------------------

    /// <summary>Loads an asset synchronously.</summary>
    /// <param name="cacheTime">Seconds to keep it after its last use.</param>
    [Exposed]
    public static BaseRequest LoadAsset(string path, Type type, float cacheTime = DefaultCacheTime)
    {
        using var scope = new ProfilerEx.Scope("LoadAsset", path);
        return AssetMananger.Load(path, async: false, type, CacheTimeOr(cacheTime));
    }

    /// <summary>Like <see cref="LoadAsset"/>, but asynchronous.</summary>
    /// <param name="cacheTime">Seconds to keep the asset after its last use.</param>
    [Exposed]
    public static BaseRequest LoadAssetAsync(string path, Type type, float cacheTime = DefaultCacheTime)
    {
        using var scope = new ProfilerEx.Scope("LoadAssetAsync", path);
        return AssetMananger.Load(path, async: true, type, CacheTimeOr(cacheTime));
    }

    [Exposed] public static BaseRequest LoadBundle(string path) => LoadBundle(path, async: false);

    [Exposed] public static BaseRequest LoadBundleAsync(string path) => LoadBundle(path, async: true);

    /// <summary>Loads a scene synchronously.</summary>
    /// <param name="mode">0 replaces the open scenes, 1 adds the scene to them.</param>
    [Exposed] public static BaseRequest LoadScene(string path, int mode) => Begin(SceneTask.Create(path, mode), async: false);

    [Exposed] public static BaseRequest LoadSceneAsync(string path, int mode) => Begin(SceneTask.Create(path, mode), async: true);

    /// <summary>Starts a task that is not shared, and makes the returned request its only owner.</summary>
    internal static BaseRequest Begin(BaseTask task, bool async)
    {
        task.Load(async);
        var request = new BaseRequest(task);
        task.Release();
        return request;
    }

    // ---- Objects ---------------------------------------------------------------------------------------------

    /// <summary>Returns an instance of a prefab, from the default pool or a new one; null when there is no such prefab.</summary>
    /// <param name="worldPositionStays">
    /// Whether the instance's position, rotation and scale are relative to the world, not to the parent. A reused instance keeps those of its last
    /// use.
    /// </param>
    /// <param name="cacheTime">Seconds to keep the prefab after its last use.</param>
    [Exposed]
    public static GameObject? Instantiate(string path, Transform? parent = null, bool worldPositionStays = true, float cacheTime = DefaultCacheTime) =>
        mainPool.Instantiate(path, parent, worldPositionStays, cacheTime);

    /// <inheritdoc cref="Instantiate(string, Transform?, bool, float)"/>
    [Exposed]
    public static GameObject? Instantiate(string path, Vector3 position, Quaternion rotation, Transform? parent = null, float cacheTime = DefaultCacheTime) =>
        mainPool.Instantiate(path, position, rotation, parent, cacheTime);

    /// <summary>
    /// Like <see cref="Instantiate(string, Transform?, bool, float)"/>, but asynchronous. Disposing of the request doesn't remove the instance;
    /// <see cref="Recycle"/> and <see cref="DestroyInstance"/> do.
    /// </summary>
    /// <param name="cacheTime">Seconds to keep the prefab after its last use.</param>
    [Exposed]
    public static BaseRequest InstantiateAsync(string path, Transform? parent = null, bool worldPositionStays = true, float cacheTime = DefaultCacheTime) =>
        mainPool.InstantiateAsync(path, parent, worldPositionStays, cacheTime);

    /// <inheritdoc cref="InstantiateAsync(string, Transform?, bool, float)"/>
    [Exposed]
    public static BaseRequest InstantiateAsync(string path, Vector3 position, Quaternion rotation, Transform? parent = null, float cacheTime = DefaultCacheTime) =>
        mainPool.InstantiateAsync(path, position, rotation, parent, cacheTime);

    /// <summary>Returns an instance to the default pool. An object that comes from no pool is destroyed.</summary>
    [Exposed] public static void Recycle(GameObject? go) => mainPool.Recycle(go);

    /// <summary>Destroys the instance of a request, or cancels the request if there is no instance yet.</summary>
    [Exposed]
    public static void DestroyInstance(BaseRequest? request)
    {
        if (request is null || quitting) return;
        if (request.gameObject) EngineObject.Destroy(request.gameObject);
        else request.Dispose();
    }

    // ---- Pools -----------------------------------------------------------------------------------------------

    [Exposed] public static Dictionary<string, GameObjectPool> pools => poolsByName;

    [Exposed] public static GameObjectPool defaultPool => mainPool;

    /// <summary>Creates a pool. Throws if the name is taken, even by a pool that <see cref="DestroyPool"/> has emptied.</summary>
    /// <param name="root">Whether pooled objects become children of an object with the pool's name.</param>
    /// <param name="cacheTime">Seconds after which an unused object is destroyed; never when negative.</param>
    [Exposed]
    public static GameObjectPool CreatePool(string name, bool root, DisableMode disableMode, float cacheTime)
    {
        var pool = new GameObjectPool(root ? name : null, disableMode, cacheTime);
        poolsByName.Add(name, pool);
        return pool;
    }

    [Exposed] public static GameObjectPool? GetPool(string name) => poolsByName.GetValueOrDefault(name);

    /// <summary>Destroys the unused objects of a pool. The pool itself stays usable.</summary>
    [Exposed] public static void DestroyPool(string name) => GetPool(name)?.Dispose();

    [Exposed]
    public static void ClearPools()
    {
        foreach (var pool in poolsByName.Values) pool.Clear();
    }

    [Exposed]
    public static void UpdatePools()
    {
        InstantiateTask.currentInstantiate = 0;
        if (Time.GameTime <= updatePoolTime + updatePoolInterval) return;
        updatePoolTime = Time.GameTime;
        foreach (var pool in poolsByName.Values) pool.Update();
    }

    // ----------------------------------------------------------------------------------------------------------

    private static float CacheTimeOr(float cacheTime) => cacheTime == DefaultCacheTime ? defaultAssetCacheTime : cacheTime;

    private static BaseRequest LoadBundle(string path, bool async) =>
        BundleManager.FindBundle(path) is { Length: > 0 } name ? BundleManager.Load(name, async) : BundleNotExist(path);

    private static BaseRequest BundleNotExist(string path)
    {
        var task = BundleTask.Create(path);
        task.SetError("file not exist");
        var request = new BaseRequest(task);
        task.Release();
        return request;
    }
}
