using Addons.Pooling;
using Engine.Assets;
using Engine.Graphics;
using Framework;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Manager;

/// <summary>Loads assets, bundles and levels, and spawns instances of prefabs, for game code and scripts.</summary>
[Exposed]
public class ResourcesManager : View
{
    private const string TAG = "ResourcesManager";

    private readonly LoadedLevels levels = new();

    /// <summary>The unreadable bundle files that were checked for damage. One may cause many errors.</summary>
    private readonly HashSet<string> checkedFiles = [];

    /// <summary>Maps levels, panels and atlases to the names of their bundles, and bundle names to files.</summary>
    [Exposed] public IResourcesManagerHandler handler { get; set; } = null!;

    /// <summary>Creates the load task of a streamed level from its path and <see cref="SceneTask.mode"/>. Set by a higher layer.</summary>
    internal Func<string, int, SceneTask> streamedLevel { get; set; } = null!;

    /// <summary>Creates the load task of a procedural dungeon from its path, <see cref="SceneTask.mode"/> and layout. Set by a higher layer.</summary>
    internal Func<string, int, LuaTable, SceneTask> proceduralLevel { get; set; } = null!;

    /// <summary>Raised before the empty scene replaces the world, so that the renderer can clear its material caches.</summary>
    internal event Action? worldEmptied;

    [Exposed] public bool isAssetLoading => ResourceManager.isAssetLoading;

    // ---- Life cycle ------------------------------------------------------------------------------------------

    /// <summary>Loads the manifest of the bundles, and returns true. Call it before any load, and again after an update of the bundles.</summary>
    [Exposed]
    public bool InitResourcesManager()
    {
        ResourceManager.host = this;
        ResourceManager.bundleExt = handler.bundleFileExt;
        ResourceManager.defaultAssetCacheTime = 0;
        ResourceManager.getBundlePathFunc = GetBundlePath;
        ResourceManager.Init(handler.bundleManifast);
        return true;
    }

    protected override void OnFrame()
    {
        ResourceManager.Update();
        // The folders are unknown until the updates are installed.
        while (handler?.downloads.Count > 0 && AssetStore.UnreadableFiles.TryDequeue(out string? path))
        {
            if (!checkedFiles.Add(path)) continue;
            foreach (var folder in handler.downloads) folder.CheckFile(path);
        }
    }

    protected override void OnAppQuit() => ResourceManager.quitting = true;

    /// <summary>Releases all levels, and cancels their loads, so that none appears after the end of the game.</summary>
    protected override void OnDestroy()
    {
        base.OnDestroy();
        levels.Clear();
    }

    // ---- Bundles and assets ----------------------------------------------------------------------------------

    [Exposed] public string GetBundlePath(string bundleName) => handler.GetBundlePath(bundleName, out _);

    [Exposed] public BaseRequest LoadBundleAsync(string bundleName) => ResourceManager.LoadBundleAsync(bundleName);

    /// <summary>Loads an asset synchronously.</summary>
    /// <param name="bundleName">The path of the asset.</param>
    /// <param name="cacheTime">Seconds to keep it after its last use; -1 for the default.</param>
    [Exposed]
    public BaseRequest LoadAsset(string bundleName, Type? type, float cacheTime) =>
        ResourceManager.LoadAsset(bundleName, type ?? typeof(EngineObject), cacheTime);

    [Exposed] public BaseRequest LoadAsset(string bundleName) => LoadAsset(bundleName, null, ResourceManager.DefaultCacheTime);

    /// <summary>Loads an asset synchronously by its path, <paramref name="bundleName"/>.</summary>
    /// <param name="unload">Ignored: bundles are closed when they are no longer in use.</param>
    [Exposed] public BaseRequest LoadAsset(string bundleName, bool unload, Type? type = null) => LoadAsset(bundleName, type, ResourceManager.DefaultCacheTime);

    /// <summary>Like <see cref="LoadAsset(string, Type?, float)"/>, but asynchronous.</summary>
    /// <param name="bundleName">The path of the asset.</param>
    /// <param name="cacheTime">Seconds to keep it after its last use; -1 for the default.</param>
    [Exposed]
    public BaseRequest LoadAssetAsync(string bundleName, Type? type, float cacheTime) =>
        ResourceManager.LoadAssetAsync(bundleName, type ?? typeof(EngineObject), cacheTime);

    [Exposed] public BaseRequest LoadAssetAsync(string bundleName) => LoadAssetAsync(bundleName, null, ResourceManager.DefaultCacheTime);

    [Exposed] public BaseRequest LoadAssetAsync(string bundleName, bool unload, Type? type = null) => LoadAssetAsync(bundleName, type, ResourceManager.DefaultCacheTime);

    /// <summary>Whether extra resources must be downloaded first. Always false: this game has none.</summary>
    [Exposed] public bool CheckDownloadEx(string name, int assetType) => false;

    /// <summary>Loads all shader variant collections of a bundle, which stays open.</summary>
    [Exposed]
    public ShaderVariants[] LoadSVC(string shaderBundleName)
    {
        var lists = new List<ShaderVariants>();
        if (ResourceManager.LoadBundle(shaderBundleName).res is Bundle bundle) bundle.LoadAll(lists);
        return [.. lists];
    }

    /// <summary>Returns the asset of a request, and disposes of the request after the scene that is active now has been unloaded.</summary>
    [Exposed]
    public EngineObject? DisposeOnChangeScene(BaseRequest request)
    {
        levels.Keep(request, Scenes.Active);
        return request.asset;
    }

    public T? DisposeOnChangeScene<T>(BaseRequest request) where T : EngineObject => DisposeOnChangeScene(request) as T;

    // ---- Sprites ---------------------------------------------------------------------------------------------

    [Exposed] public string GetSpritePath(string bundleName, string spriteName) => string.IsNullOrEmpty(spriteName) ? bundleName : $"{bundleName}:{spriteName}";

    [Exposed]
    public BaseRequest LoadSpriteReq(string bundleName, string spriteName, float cacheTime) =>
        LoadAsset(GetSpritePath(bundleName, spriteName), typeof(Sprite), cacheTime);

    /// <summary>Loads a sprite synchronously, and never releases it.</summary>
    [Exposed]
    public Sprite? LoadSprite(string bundleName, string spriteName) =>
        LoadSpriteReq(bundleName, spriteName, ResourceManager.DefaultCacheTime).res as Sprite;

    // ---- Objects ---------------------------------------------------------------------------------------------

    /// <summary>Spawns an instance of a prefab from the application's <see cref="SpawnPool"/>; null when there is no such prefab.</summary>
    /// <param name="assetName">The name for the log, when the prefab can't be loaded.</param>
    [Exposed]
    public GameObject? SpawnGameObject(string assetName, string assetPath)
    {
        var copy = SpawnInactive(assetName, assetPath);
        if (copy) copy.SetActive(true);
        return copy;
    }

    /// <summary>Like <see cref="SpawnGameObject"/>, but the instance is inactive, so that the caller can position it first.</summary>
    /// <param name="assetName">The name for the log, when the prefab can't be loaded.</param>
    internal GameObject? SpawnInactive(string assetName, string assetPath)
    {
        var pool = Facade.GetManager<SpawnPool>();
        if (!pool.HasPool(assetPath))
        {
            var request = LoadAsset(assetPath, typeof(GameObject), ResourceManager.DefaultCacheTime);
            if (request.gameObject is not { } template)
            {
                request.Dispose();
                GameLog.LogError($"Load prefab failed! {assetName}");
                return null;
            }

            pool.CreatePool(assetPath, template, request);
        }

        var copy = pool.SpawnInactive(assetPath);
        copy.Transform.LocalScale = Vector3.One;
        return copy;
    }

    [Exposed] public void DespawnGameObject(GameObject? go) => Facade.GetManager<SpawnPool>().Despawn(go);

    // ---- Levels ----------------------------------------------------------------------------------------------

    /// <summary>Loads a level asynchronously, in place of the current ones or in addition to them; null without a name.</summary>
    [Exposed]
    public BaseRequest? LoadLevel(string levelName, bool additive = false)
    {
        if (levelName?.Contains("emptyScene") == true)
        {
            Facade.GetManager<IUserInterface>().HideChildCanvasInLoading();
            worldEmptied?.Invoke();
        }

        return Load(levelName, additive, SceneTask.Create);
    }

    /// <summary>
    /// Loads a streamed level, which is split into parts. The request is done when all parts near the player are loaded. Its callbacks run earlier,
    /// as soon as the level itself is loaded.
    /// </summary>
    [Exposed] public BaseRequest? StreamLoadLevel(string levelName, bool additive = false) => Load(levelName, additive, streamedLevel);

    /// <summary>Loads a procedural dungeon with the layout in a table.</summary>
    [Exposed]
    public BaseRequest? LoadProceduralLevel(string levelName, LuaTable table, bool additive = false) =>
        Load(levelName, additive, (path, mode) => proceduralLevel(path, mode, table));

    /// <summary>Opens the bundle of a level in advance. It stays open until the request is disposed of. Returns null without a name.</summary>
    [Exposed]
    public BaseRequest? PreLoadLevelAssets(string levelName) => HasName(levelName) ? LoadBundleAsync(handler.GetLevelBundleName(levelName)) : null;

    /// <summary>Unloads a level, or cancels its load.</summary>
    [Exposed]
    public void UnloadLevel(string levelName) => levels.Unload(handler.GetLevelBundleName(levelName), levelName);

    /// <summary>Makes a loaded level the active scene: its fog, sky and ambient light apply, and new objects are added to it.</summary>
    [Exposed]
    public void ActivateLevel(string levelName)
    {
        if (Scenes.Get(levelName) is { } scene) Scenes.SetActive(scene);
    }

    /// <summary>Activates or deactivates all root objects of a scene.</summary>
    [Exposed]
    public void SetSceneEnabled(string sceneName, bool enabled)
    {
        foreach (var root in Scenes.Get(sceneName)?.Roots.ToArray() ?? []) root.SetActive(enabled);
    }

    /// <summary>Whether the bundle of a level is on this device. If not, it may still have to be downloaded.</summary>
    internal bool HasLevel(string levelName) => HasAsset(handler.GetLevelBundleName(levelName));

    /// <summary>Whether the bundle that contains an asset is on this device.</summary>
    internal bool HasAsset(string path) => File.Exists(GetBundlePath(BundleManager.FindBundle(path)));

    private BaseRequest? Load(string? levelName, bool additive, Func<string, int, SceneTask> create)
    {
        if (!HasName(levelName)) return null;
        var request = ResourceManager.Begin(create(handler.GetLevelBundleName(levelName!), additive ? 1 : 0), async: true);
        levels.Add(request);
        return request;
    }

    private static bool HasName(string? levelName)
    {
        if (!string.IsNullOrEmpty(levelName)) return true;
        GameLog.LogError(TAG, "LoadLevel: levelName is null!");
        return false;
    }

    // ---- Debugging -------------------------------------------------------------------------------------------

    /// <summary>Unloads all assets that are no longer referenced.</summary>
    [Exposed] public void DebugFree() => AssetStore.UnloadUnused();

    [Exposed] public string DebugPrintCache(string key) => "";
}
