using Engine.Assets.Kinds;

namespace Engine.Assets;

/// <summary>An open asset bundle. Asset names are case-insensitive, and all requests for an asset share one object.</summary>
[Exposed]
public sealed class Bundle : EngineObject
{
    private readonly Dictionary<string, AssetEntry> entries = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, AssetEntry> scenes = new(StringComparer.OrdinalIgnoreCase);
    private readonly List<string> assetNames = [];
    private int openCount = 1;

    internal Bundle(string path, BundleFile file)
    {
        Path = path;
        File = file;
        Name = file.Index.Name;
        foreach (var item in file.Index.Items) Add(item);
    }

    /// <summary>The path of the bundle file.</summary>
    public string Path { get; }

    /// <summary>The names of all assets except scenes, in stored order.</summary>
    public IReadOnlyList<string> AssetNames => assetNames;

    /// <summary>The size of the bundle's index in bytes, without the loaded assets.</summary>
    public override long MemoryEstimate => File.IndexLength;

    internal BundleFile File { get; }

    internal bool IsClosed => openCount == 0;

    // ---- Loading ---------------------------------------------------------------------------------------------

    /// <summary>
    /// Loads an asset synchronously, with its dependencies in open bundles. Returns null if it is missing. If it can't be loaded, returns the
    /// placeholder of its type, or null if there is none.
    /// </summary>
    public T? Load<T>(string name) where T : EngineObject => (T?)Load(name, typeof(T));

    public EngineObject? Load(string name, Type type) => Find(name, type) is { } entry ? entry.Asset ?? Complete(entry) : null;

    /// <summary>Loads an asset asynchronously. The operation fails when there is none of that name and type.</summary>
    public Operation<EngineObject> LoadAsync(string name, Type type) =>
        new AssetOperation(Find(name, type), $"{Name} has no {type.Name} called {name}.");

    /// <summary>Loads all assets of a type synchronously and adds them to a list, in stored order.</summary>
    public void LoadAll<T>(List<T> into) where T : EngineObject
    {
        foreach (string name in assetNames.Distinct(entries.Comparer))
            for (var entry = entries[name]; entry is not null; entry = entry.Next)
                if (entry.IsOf(typeof(T)) && (entry.Asset ?? Complete(entry)) is T asset) into.Add(asset);
    }

    /// <summary>Decreases the reference count. When it reaches zero, the file is closed and the bundle destroyed.</summary>
    /// <param name="withAssets">Whether the loaded assets are destroyed too. Otherwise they stay for the objects that still use them.</param>
    public void Unload(bool withAssets)
    {
        if (!Close() || !withAssets) return;
        foreach (var entry in All()) DestroyNow(entry.Asset);
    }

    /// <summary>Like <see cref="Unload"/>, but destroys the loaded assets over several frames, to avoid a stall during play.</summary>
    public void UnloadGently()
    {
        if (Close()) LoadQueue.Add(new AssetRemoval(this));
    }

    private bool Close()
    {
        if (IsClosed || --openCount > 0) return false;
        AssetStore.Forget(this);
        File.Dispose();
        DestroyNow(this);
        return true;
    }

    // ---- For this folder -------------------------------------------------------------------------------------

    internal void CountOpening() => openCount++;

    internal AssetEntry? Find(string name, Type type)
    {
        if (IsClosed) return null;
        var entry = entries.GetValueOrDefault(name);
        while (entry is not null && !entry.IsOf(type)) entry = entry.Next;
        return entry;
    }

    internal AssetEntry? Find(AssetLink link)
    {
        var entry = entries.GetValueOrDefault(link.Asset);
        while (entry is not null && entry.Kind.Name != link.Kind) entry = entry.Next;
        return entry;
    }

    internal AssetEntry? FindScene(string name) => scenes.GetValueOrDefault(name);

    internal IEnumerable<AssetEntry> All()
    {
        foreach (var first in entries.Values)
            for (var entry = first; entry is not null; entry = entry.Next) yield return entry;
    }

    private static EngineObject? Complete(AssetEntry entry)
    {
        new LoadGroup(entry).Advance(LoadBudget.Unlimited);
        return entry.Asset;
    }

    private void Add(BundleItem item)
    {
        if (AssetKinds.Find(item.Kind) is not { } kind)
        {
            Log.Error($"{Name}: {item.Name} has the unknown asset type {item.Kind}.");
            return;
        }

        var entry = new AssetEntry(this, item, kind);
        if (kind is SceneKind)
        {
            scenes[item.Name] = entry;
            return;
        }

        assetNames.Add(item.Name);
        if (entries.TryAdd(item.Name, entry)) return;
        var last = entries[item.Name];
        while (last.Next is { } next) last = next;
        last.Next = entry;
    }
}
