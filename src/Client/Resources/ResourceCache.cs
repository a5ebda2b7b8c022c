using System.Collections;
using System.Text;
using Engine.Assets;
using Engine.Graphics;
using KX.Const;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Keeps the assets that were used last, and finds again what others still use. Pictures of the interface have a budget of their own.</summary>
public class ResourceCache(int maxEntry)
{
    public const string BUNDLE_FILE_EXT = ".bundle";

    private readonly Dictionary<string, AssetRequest> requestCache = [];

    /// <summary>Holds as many assets as it is allowed to.</summary>
    private readonly CacheSection other = new(shelf => shelf.Count > maxEntry);

    /// <summary>Holds as many megabytes of textures as it is allowed to.</summary>
    private readonly CacheSection ui = new(static shelf => shelf.Memory > 40);

    public static string GetCacheKey(string bundlePath, string? assetName)
    {
        if (string.IsNullOrEmpty(assetName)) assetName = Path.GetFileNameWithoutExtension(bundlePath.Replace(BUNDLE_FILE_EXT, ""));
        return $"{assetName}@{bundlePath}";
    }

    // ---- Assets ----------------------------------------------------------------------------------------------

    /// <summary>Keeps an asset, unless there is one under that key already: then that one stays.</summary>
    public CacheItem Insert(string key, EngineObject data) => LookUp(key) ?? SectionOf(key).Keep(key, data);

    /// <summary>Finds an asset that is kept here, or that somebody else still uses.</summary>
    public CacheItem? LookUp(string key) => SectionOf(key).Find(key);

    // ---- Loads on their way ----------------------------------------------------------------------------------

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

    // ---- Tidying ---------------------------------------------------------------------------------------------

    /// <summary>When there is too much, lets go of the half that was not used for the longest time.</summary>
    public void TryFree()
    {
        if (other.Trim() || ui.Trim()) Facade.GetManager<AsyncRequestManager>().StartRoutine(FreeUnused());
    }

    /// <summary>Forgets what nobody uses any more.</summary>
    public void TryFreeWeakCache()
    {
        other.ForgetDead();
        ui.ForgetDead();
    }

    /// <summary>Lets go of everything. What others use is still found.</summary>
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

    /// <summary>Lists the pictures of the interface, and of those that others use all whose key holds the given text.</summary>
    public string DebugPrintCache(string key)
    {
        var text = new StringBuilder($"uiMainCache all {ui.Count}\n");
        foreach (var item in ui.Items) text.Append($"{item.key.Split('@')[0]} {item.data}\n");
        text.Append($"-----------------------------------------\nuiWeakCache all {ui.Loose.Count}\n");
        foreach (var (name, reference) in ui.Loose)
            if (name.Contains(key) && reference.TryGetTarget(out var data) && data) text.Append($"{name} {data}\n");
        return text.ToString();
    }

    private IEnumerator FreeUnused()
    {
        yield return AssetStore.UnloadUnused();
        TryFreeWeakCache();
    }

    /// <summary>Which group an asset belongs to, by its path.</summary>
    internal static int KindOf(string key)
    {
        if (key.Contains("gui/") || key.Contains("effect/prefabs/ui")) return GameConst.ASSET_TYPE_UI;
        return key.Contains("level/") ? GameConst.ASSET_TYPE_LEVEL : GameConst.ASSET_TYPE_OTHER;
    }

    /// <summary>What a picture takes with four bytes a pixel, whatever its format.</summary>
    internal static double MegabytesOf(Texture texture) => texture.Width * (double)texture.Height * 4 / 1024 / 1024;

    private CacheSection SectionOf(string key) => KindOf(key) == GameConst.ASSET_TYPE_UI ? ui : other;

    /// <summary>A kept asset.</summary>
    public sealed class CacheItem(string key, EngineObject data)
    {
        public EngineObject data { get; } = data;

        public string key { get; } = key;

        /// <summary>Seconds since the start.</summary>
        public double lastAccessTime { get; internal set; } = Time.RealTime;

        public override string ToString() => key;
    }

    /// <summary>Assets that are held, and others that are only remembered as long as somebody else holds them.</summary>
    private sealed class CacheSection(Func<CacheSection, bool> isFull)
    {
        private Dictionary<string, CacheItem> held = [];

        public Dictionary<string, WeakReference<EngineObject>> Loose { get; } = [];

        public IEnumerable<CacheItem> Items => held.Values;

        public int Count => held.Count;

        /// <summary>Megabytes of the textures that are held.</summary>
        public double Memory => held.Values.Sum(static item => item.data is Texture2D texture ? MegabytesOf(texture) : 0);

        public CacheItem Keep(string key, EngineObject data) => held[key] = new CacheItem(key, data);

        public CacheItem? Find(string key)
        {
            if (held.TryGetValue(key, out var item))
            {
                item.lastAccessTime = Time.RealTime;
                return item;
            }

            return Loose.Remove(key, out var reference) && reference.TryGetTarget(out var data) && data ? Keep(key, data) : null;
        }

        public bool Trim()
        {
            if (!isFull(this)) return false;
            var items = held.Values.OrderByDescending(static item => item.lastAccessTime).ToArray();
            held = items.Take(items.Length / 2).ToDictionary(static item => item.key);
            foreach (var item in items.Skip(items.Length / 2)) MakeWeak(item);
            return true;
        }

        public void Clear()
        {
            foreach (var item in held.Values) MakeWeak(item);
            held.Clear();
        }

        public void ForgetDead()
        {
            foreach (var (key, reference) in Loose)
                if (!reference.TryGetTarget(out var data) || !data) Loose.Remove(key);
        }

        private void MakeWeak(CacheItem item) => Loose[item.key] = new WeakReference<EngineObject>(item.data);
    }
}
