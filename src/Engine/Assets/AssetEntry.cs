namespace Engine.Assets;

/// <summary>An asset in an open bundle: its entry in the index, and the loaded object.</summary>
internal sealed class AssetEntry(Bundle bundle, BundleItem item, AssetKind kind)
{
    [BareReference] private EngineObject? asset;
    private WeakReference<EngineObject>? weakReference;

    public Bundle Bundle => bundle;

    public AssetKind Kind => kind;

    public string Name => item.Name;

    public AssetLink[] Links => item.Links;

    /// <summary>The load of the asset while it is running, otherwise null.</summary>
    public AssetLoad? Load { get; set; }

    /// <summary>A load that was started before the asset was requested (<see cref="AssetPreloader"/>).</summary>
    public AssetLoad? EarlyLoad { get; set; }

    /// <summary>Whether the load failed and there is no placeholder. The asset is then not loaded again while the bundle is open.</summary>
    public bool IsBroken { get; private set; }

    /// <summary>The loaded asset, or null: not loaded, not complete yet, or destroyed.</summary>
    [BareReference]
    public EngineObject? Asset
    {
        get
        {
            if (weakReference is not null) MakeStrong();
            return Load is null ? asset.OrNull() : null;
        }
    }

    /// <summary>The next asset of the same name, which has another kind.</summary>
    public AssetEntry? Next { get; set; }

    /// <summary>Returns a copy of the entry without its loaded asset, for assets that each load creates anew (scenes).</summary>
    public AssetEntry CreateFresh() => new(bundle, item, kind);

    public byte[] Read() => bundle.File.Read(item);

    public bool IsOf(Type type)
    {
        if (asset is not null) return type.IsInstanceOfType(asset);
        var own = item.TypeName.Length > 0 ? StoredTypeNames.Find(item.TypeName) : kind.Type;
        return type.IsAssignableFrom(own);
    }

    /// <summary>Stores the result and ends the load, unless another load group has done so before.</summary>
    public void EndLoad()
    {
        if (Load is null) return;
        asset = Load.Asset;
        IsBroken = asset is null;
        Load = EarlyLoad = null;
    }

    /// <summary>Makes the reference to the loaded asset a weak one, so that the garbage collector frees the asset if it is unused.</summary>
    public void MakeWeak()
    {
        if (asset is null || Load is not null) return;
        weakReference = new WeakReference<EngineObject>(asset);
        asset = null;
    }

    /// <summary>Makes the reference to the loaded asset a strong one again, if the asset still exists.</summary>
    public void MakeStrong()
    {
        if (weakReference is not null && weakReference.TryGetTarget(out var kept)) asset = kept;
        weakReference = null;
    }

    public override string ToString() => $"{bundle.Name}: {item.Name}";
}
