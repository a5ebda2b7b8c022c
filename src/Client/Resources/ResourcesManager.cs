using Addons.Pooling;
using Engine.Assets;
using Engine.Graphics;
using Framework;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Manager;

/// <summary>Loads what the game shows: assets, bundles, levels, and the objects that are made from templates.</summary>
[Exposed]
public class ResourcesManager : View
{
    private const string TAG = "ResourcesManager";

    private readonly LoadedLevels levels = new();

    /// <summary>Knows the names and places of bundles.</summary>
    [Exposed] public IResourcesManagerHandler handler { get; set; } = null!;

    /// <summary>How levels load that are more than one scene. The rooms that know such levels bring it.</summary>
    internal Func<string, int, SceneTask> streamedLevel { get; set; } = null!;

    internal Func<string, int, LuaTable, SceneTask> proceduralLevel { get; set; } = null!;

    /// <summary>The world is about to be emptied, and what else belongs to its picture has to go too.</summary>
    internal event Action? worldEmptied;

    [Exposed] public bool isAssetLoading => ResourceManager.isAssetLoading;

    // ---- The whole -------------------------------------------------------------------------------------------

    /// <summary>Takes up the list of bundles, which is right once everything is up to date. Nothing can be loaded before.</summary>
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

    protected override void OnFrame() => ResourceManager.Update();

    protected override void OnAppQuit() => ResourceManager.quitting = true;

    /// <summary>Levels on their way must not appear in an empty world.</summary>
    protected override void OnDestroy()
    {
        base.OnDestroy();
        levels.Clear();
    }

    // ---- Bundles and assets ----------------------------------------------------------------------------------

    [Exposed] public string GetBundlePath(string bundleName) => handler.GetBundlePath(bundleName, out _);

    [Exposed] public BaseRequest LoadBundleAsync(string bundleName) => ResourceManager.LoadBundleAsync(bundleName);

    /// <summary>Loads an asset by its path, within the call.</summary>
    /// <param name="cacheTime">Seconds to keep it after its last use; -1 for the default.</param>
    [Exposed]
    public BaseRequest LoadAsset(string bundleName, Type? type, float cacheTime) =>
        ResourceManager.LoadAsset(bundleName, type ?? typeof(EngineObject), cacheTime);

    [Exposed] public BaseRequest LoadAsset(string bundleName) => LoadAsset(bundleName, null, ResourceManager.DefaultCacheTime);

    /// <param name="unload">Without a meaning any more: bundles are closed when nobody needs them.</param>
    [Exposed] public BaseRequest LoadAsset(string bundleName, bool unload, Type? type = null) => LoadAsset(bundleName, type, ResourceManager.DefaultCacheTime);

    /// <summary>Loads an asset while the game goes on.</summary>
    [Exposed]
    public BaseRequest LoadAssetAsync(string bundleName, Type? type, float cacheTime) =>
        ResourceManager.LoadAssetAsync(bundleName, type ?? typeof(EngineObject), cacheTime);

    [Exposed] public BaseRequest LoadAssetAsync(string bundleName) => LoadAssetAsync(bundleName, null, ResourceManager.DefaultCacheTime);

    [Exposed] public BaseRequest LoadAssetAsync(string bundleName, bool unload, Type? type = null) => LoadAssetAsync(bundleName, type, ResourceManager.DefaultCacheTime);

    /// <summary>Extra resources that would have to be downloaded first: this game has none.</summary>
    [Exposed] public bool CheckDownloadEx(string name, int assetType) => false;

    /// <summary>All lists of shaders in a bundle.</summary>
    [Exposed]
    public ShaderVariants[] LoadSVC(string shaderBundleName)
    {
        var lists = new List<ShaderVariants>();
        if (ResourceManager.LoadBundle(shaderBundleName).res is Bundle bundle) bundle.LoadAll(lists);
        return [.. lists];
    }

    /// <summary>Gives the asset of a request, and lets go of it at the next change of level.</summary>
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

    /// <summary>Loads a sprite that is never given back.</summary>
    [Exposed]
    public Sprite? LoadSprite(string bundleName, string spriteName) =>
        LoadSpriteReq(bundleName, spriteName, ResourceManager.DefaultCacheTime).res as Sprite;

    // ---- Objects ---------------------------------------------------------------------------------------------

    /// <summary>Gives a copy of a template, from the pool of the application.</summary>
    [Exposed]
    public GameObject? SpawnGameObject(string assetName, string assetPath)
    {
        var copy = SpawnAsleep(assetName, assetPath);
        if (copy) copy.SetActive(true);
        return copy;
    }

    /// <summary>The same, switched off: it wakes when it has its place.</summary>
    internal GameObject? SpawnAsleep(string assetName, string assetPath)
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

        var copy = pool.SpawnAsleep(assetPath);
        copy.Transform.LocalScale = Vector3.One;
        return copy;
    }

    [Exposed] public void DespawnGameObject(GameObject? go) => Facade.GetManager<SpawnPool>().Despawn(go);

    // ---- Levels ----------------------------------------------------------------------------------------------

    /// <summary>Goes to another level, or adds it to those that are there.</summary>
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

    /// <summary>Goes to a level that is split. It counts as loaded when all that lies near the player is there.</summary>
    [Exposed] public BaseRequest? StreamLoadLevel(string levelName, bool additive = false) => Load(levelName, additive, streamedLevel);

    /// <summary>Goes to a dungeon that is laid out anew, as the table says.</summary>
    [Exposed]
    public BaseRequest? LoadProceduralLevel(string levelName, LuaTable table, bool additive = false) =>
        Load(levelName, additive, (path, mode) => proceduralLevel(path, mode, table));

    /// <summary>Opens the bundle of a level ahead of time.</summary>
    [Exposed]
    public BaseRequest? PreLoadLevelAssets(string levelName) => HasName(levelName) ? LoadBundleAsync(handler.GetLevelBundleName(levelName)) : null;

    /// <summary>Takes a level away. One that is still on its way will not appear any more.</summary>
    [Exposed]
    public void UnloadLevel(string levelName) => levels.Unload(handler.GetLevelBundleName(levelName), levelName);

    /// <summary>Makes a level the one whose air and light hold, and in which new objects appear.</summary>
    [Exposed]
    public void ActivateLevel(string levelName)
    {
        if (Scenes.Get(levelName) is { } scene) Scenes.SetActive(scene);
    }

    /// <summary>Switches all objects of a scene on or off.</summary>
    [Exposed]
    public void SetSceneEnabled(string sceneName, bool enabled)
    {
        foreach (var root in Scenes.Get(sceneName)?.Roots.ToArray() ?? []) root.SetActive(enabled);
    }

    /// <summary>Whether the bundle of a level is there. It may still be downloading.</summary>
    internal bool HasLevel(string levelName) => HasAsset(handler.GetLevelBundleName(levelName));

    /// <summary>Whether there is something at a path, for what may well be missing.</summary>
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

    // ---- For developers --------------------------------------------------------------------------------------

    /// <summary>Frees what nobody uses, at once.</summary>
    [Exposed] public void DebugFree() => AssetStore.UnloadUnused();

    [Exposed] public string DebugPrintCache(string key) => "";
}
