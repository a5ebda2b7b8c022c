using System.Collections;
using System.Text;
using Engine.Assets;
using Engine.Graphics;
using KX.Const;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>A cache of the most recently used assets (LRU), with a separate limit for those of the interface.</summary>
/// <remarks>
/// The limits are only applied by <see cref="TryFree"/>. Evicted assets are found again as long as they are referenced elsewhere. The client
/// itself doesn't use this cache.
/// </remarks>
public class ResourceCache(int maxEntry)
{
    public const string BUNDLE_FILE_EXT = ".bundle";

    private readonly Dictionary<string, AssetRequest> requestCache = [];

    /// <summary>Assets outside the interface, limited by their number.</summary>
    private readonly CacheSection other = new(section => section.Count > maxEntry);

    /// <summary>Assets of the interface, limited to 40 megabytes of textures.</summary>
    private readonly CacheSection ui = new(static section => section.Memory > 40);

    public static string GetCacheKey(string bundlePath, string? assetName)
    {
        if (string.IsNullOrEmpty(assetName)) assetName = Path.GetFileNameWithoutExtension(bundlePath.Replace(BUNDLE_FILE_EXT, ""));
        return $"{assetName}@{bundlePath}";
    }

    // ---- Assets ----------------------------------------------------------------------------------------------

    /// <summary>Adds an asset. An existing one with the same key stays and is returned instead.</summary>
    public CacheItem Insert(string key, EngineObject data) => LookUp(key) ?? SectionOf(key).Add(key, data);

    /// <summary>Returns a cached asset, or an evicted one that is still referenced elsewhere; null without either.</summary>
    public CacheItem? LookUp(string key) => SectionOf(key).Find(key);

    // ---- Running loads ---------------------------------------------------------------------------------------

    public void AddRequest(string key, AssetRequest request)
    {
        if (request.isDone)
        {
            GameLog.LogError($"Caching a Request already Done is Not Allowed : {request.bundleRequest?.path}");
            return;
        }

        request.AddAction(() => requestCache.Remove(key));
        requestCache[key] = request;
    }

    public AssetRequest? FetchRequest(string key) => requestCache.GetValueOrDefault(key);

    // ---- Eviction --------------------------------------------------------------------------------------------

    /// <summary>
    /// Evicts the least recently used half of a section that exceeds its limit, then unloads all unreferenced assets. Handles one section per call.
    /// </summary>
    public void TryFree()
    {
        if (other.Trim() || ui.Trim()) Facade.GetManager<AsyncRequestManager>().StartRoutine(FreeUnused());
    }

    /// <summary>Forgets evicted assets that were destroyed or collected.</summary>
    public void TryFreeWeakCache()
    {
        other.RemoveDead();
        ui.RemoveDead();
    }

    /// <summary>Evicts all assets. Those referenced elsewhere are still found.</summary>
    public void Clear()
    {
        other.Clear();
        ui.Clear();
        TryFreeWeakCache();
    }

    public void DebugFree()
    {
        Clear();
        Facade.GetManager<AsyncRequestManager>().StartRoutine(FreeUnused());
        GameLog.Log("debugFreee");
    }

    /// <summary>Lists all cached assets of the interface, and those evicted ones that are still in use.</summary>
    /// <param name="key">Evicted assets are only listed if their key contains this text.</param>
    public string DebugPrintCache(string key)
    {
        var text = new StringBuilder($"uiMainCache all {ui.Count}\n");
        foreach (var item in ui.Items) text.Append($"{item.key.Split('@')[0]} {item.data}\n");
        text.Append($"-----------------------------------------\nuiWeakCache all {ui.Evicted.Count}\n");
        foreach (var (name, reference) in ui.Evicted)
            if (name.Contains(key) && reference.TryGetTarget(out var data) && data) text.Append($"{name} {data}\n");
        return text.ToString();
    }

    private IEnumerator FreeUnused()
    {
        yield return AssetStore.UnloadUnused();
        TryFreeWeakCache();
    }

    /// <summary>Returns the type of an asset, derived from its path: one of <c>GameConst.ASSET_TYPE_…</c>.</summary>
    internal static int KindOf(string key)
    {
        if (key.Contains("gui/") || key.Contains("effect/prefabs/ui")) return GameConst.ASSET_TYPE_UI;
        return key.Contains("level/") ? GameConst.ASSET_TYPE_LEVEL : GameConst.ASSET_TYPE_OTHER;
    }

    /// <summary>Returns the size of a texture at four bytes per pixel, whatever its format.</summary>
    internal static double MegabytesOf(Texture texture) => texture.Width * (double)texture.Height * 4 / 1024 / 1024;

    private CacheSection SectionOf(string key) => KindOf(key) == GameConst.ASSET_TYPE_UI ? ui : other;

    /// <summary>A cached asset.</summary>
    public sealed class CacheItem(string key, EngineObject data)
    {
        public EngineObject data { get; } = data;

        public string key { get; } = key;

        /// <summary>The time of the last access, in seconds since the program was started.</summary>
        public double lastAccessTime { get; internal set; } = Time.RealTime;

        public override string ToString() => key;
    }

    /// <summary>A part of the cache with its own limit: strong references to cached assets, and weak ones to evicted assets.</summary>
    private sealed class CacheSection(Func<CacheSection, bool> isFull)
    {
        private Dictionary<string, CacheItem> cached = [];

        public Dictionary<string, WeakReference<EngineObject>> Evicted { get; } = [];

        public IEnumerable<CacheItem> Items => cached.Values;

        public int Count => cached.Count;

        /// <summary>Megabytes of the cached textures.</summary>
        public double Memory => cached.Values.Sum(static item => item.data is Texture2D texture ? MegabytesOf(texture) : 0);

        public CacheItem Add(string key, EngineObject data) => cached[key] = new CacheItem(key, data);

        public CacheItem? Find(string key)
        {
            if (cached.TryGetValue(key, out var item))
            {
                item.lastAccessTime = Time.RealTime;
                return item;
            }

            return Evicted.Remove(key, out var reference) && reference.TryGetTarget(out var data) && data ? Add(key, data) : null;
        }

        public bool Trim()
        {
            if (!isFull(this)) return false;
            var items = cached.Values.OrderByDescending(static item => item.lastAccessTime).ToArray();
            cached = items.Take(items.Length / 2).ToDictionary(static item => item.key);
            foreach (var item in items.Skip(items.Length / 2)) MakeWeak(item);
            return true;
        }

        public void Clear()
        {
            foreach (var item in cached.Values) MakeWeak(item);
            cached.Clear();
        }

        public void RemoveDead()
        {
            foreach (var (key, reference) in Evicted)
                if (!reference.TryGetTarget(out var data) || !data) Evicted.Remove(key);
        }

        private void MakeWeak(CacheItem item) => Evicted[item.key] = new WeakReference<EngineObject>(item.data);
    }
}
