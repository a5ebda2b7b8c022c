using System.Collections;
using KX.Utility;

namespace Framework;

/// <summary>Loads assets, bundles and scenes, shares what is loaded, and keeps objects for another use.</summary>
[Exposed]
public static class ResourceManager
{
    /// <summary>Stands for the default in place of a cache time.</summary>
    public const float DefaultCacheTime = -1;

    /// <summary>What the files of bundles end with.</summary>
    [Exposed] public static string bundleExt = "";

    /// <summary>Scripts ask whether they run in the makers' editor. This is the game.</summary>
    [Exposed] public static bool editorMode => false;

    /// <inheritdoc cref="editorMode"/>
    [Exposed] public static bool loadBundleInEditor => false;

    /// <summary>Runs all that goes on over several frames.</summary>
    [Exposed] public static Behaviour? host;

    /// <summary>Seconds for which an asset is kept after its last use, unless the caller wants something else.</summary>
    [Exposed] public static float defaultAssetCacheTime { get; set; }

    /// <summary>More objects than this are not made in one frame, unless somebody waits for them within a call.</summary>
    [Exposed] public static int maxInstantiatePerFrame = 10;

    /// <summary>Finds the file of a bundle.</summary>
    [Exposed] public static Func<string, string> getBundlePathFunc = static name => name;

    /// <summary>The program is about to end: nothing is worth tidying up any more.</summary>
    [Exposed] public static bool quitting;

    private const float updatePoolInterval = 1;

    private static readonly Dictionary<string, GameObjectPool> poolsByName = [];
    private static readonly GameObjectPool mainPool = CreatePool("DefaultPool", root: true, DisableMode.Disable, cacheTime: -1);
    private static double updatePoolTime;

    /// <summary>Some asset is on its way.</summary>
    [Exposed] public static bool isAssetLoading => AssetMananger.IsLoading;

    // ---- The whole -------------------------------------------------------------------------------------------

    /// <summary>Starts afresh with a list of bundles.</summary>
    [Exposed]
    public static void Init(string bundleManifest)
    {
        BundleManager.UnloadManifests();
        ClearMemory();
        BundleManager.LoadManifest(bundleManifest);
    }

    /// <summary>Once a frame: drops what nobody needs any more.</summary>
    [Exposed]
    public static void Update()
    {
        UpdatePools();
        BundleManager.Update();
        AssetMananger.Update();
    }

    /// <summary>Drops all that nobody uses, also what was to be kept for a while.</summary>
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

    /// <summary>Loads an asset within the call.</summary>
    /// <param name="cacheTime">Seconds to keep it after its last use.</param>
    [Exposed]
    public static BaseRequest LoadAsset(string path, Type type, float cacheTime = DefaultCacheTime)
    {
        using var scope = new ProfilerEx.Scope("LoadAsset", path);
        return AssetMananger.Load(path, async: false, type, CacheTimeOr(cacheTime));
    }

    /// <summary>Loads an asset while the game goes on.</summary>
    [Exposed]
    public static BaseRequest LoadAssetAsync(string path, Type type, float cacheTime = DefaultCacheTime)
    {
        using var scope = new ProfilerEx.Scope("LoadAssetAsync", path);
        return AssetMananger.Load(path, async: true, type, CacheTimeOr(cacheTime));
    }

    [Exposed] public static BaseRequest LoadBundle(string path) => LoadBundle(path, async: false);

    [Exposed] public static BaseRequest LoadBundleAsync(string path) => LoadBundle(path, async: true);

    /// <param name="mode">0 puts the scene in the place of the open ones, 1 beside them.</param>
    [Exposed] public static BaseRequest LoadScene(string path, int mode) => Begin(SceneTask.Create(path, mode), async: false);

    [Exposed] public static BaseRequest LoadSceneAsync(string path, int mode) => Begin(SceneTask.Create(path, mode), async: true);

    /// <summary>Starts a task that nobody shares, and makes the request its only owner.</summary>
    internal static BaseRequest Begin(BaseTask task, bool async)
    {
        task.Load(async);
        var request = new BaseRequest(task);
        task.Release();
        return request;
    }

    // ---- Objects ---------------------------------------------------------------------------------------------

    /// <summary>Gives an object made from a template: one that is not used any more, or a new one. Null when there is no such template.</summary>
    [Exposed]
    public static GameObject? Instantiate(string path, Transform? parent = null, bool worldPositionStays = true, float cacheTime = DefaultCacheTime) =>
        mainPool.Instantiate(path, parent, worldPositionStays, cacheTime);

    [Exposed]
    public static GameObject? Instantiate(string path, Vector3 position, Quaternion rotation, Transform? parent = null, float cacheTime = DefaultCacheTime) =>
        mainPool.Instantiate(path, position, rotation, parent, cacheTime);

    [Exposed]
    public static BaseRequest? InstantiateAsync(string path, Transform? parent = null, bool worldPositionStays = true, float cacheTime = DefaultCacheTime) =>
        mainPool.InstantiateAsync(path, parent, worldPositionStays, cacheTime);

    [Exposed]
    public static BaseRequest? InstantiateAsync(string path, Vector3 position, Quaternion rotation, Transform? parent = null, float cacheTime = DefaultCacheTime) =>
        mainPool.InstantiateAsync(path, position, rotation, parent, cacheTime);

    /// <summary>Keeps an object for the next one who wants such a thing.</summary>
    [Exposed] public static void Recycle(GameObject? go) => mainPool.Recycle(go);

    /// <summary>Destroys the object of a request, or gives the request up while it has none.</summary>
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

    /// <param name="root">Whether what waits hangs below an object of the pool's name.</param>
    /// <param name="cacheTime">Seconds for which an object waits; for ever when negative.</param>
    [Exposed]
    public static GameObjectPool CreatePool(string name, bool root, DisableMode disableMode, float cacheTime)
    {
        var pool = new GameObjectPool(root ? name : null, disableMode, cacheTime);
        poolsByName.Add(name, pool);
        return pool;
    }

    [Exposed] public static GameObjectPool? GetPool(string name) => poolsByName.GetValueOrDefault(name);

    /// <summary>Empties a pool. It can be used on.</summary>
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
