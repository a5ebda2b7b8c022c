namespace Engine.Assets;

/// <summary>An asset's place in an open bundle, and the asset itself once it is loaded.</summary>
internal sealed class AssetEntry(Bundle bundle, BundleItem item, AssetKind kind)
{
    [BareReference] private EngineObject? asset;
    private WeakReference<EngineObject>? loosened;

    public Bundle Bundle => bundle;

    public AssetKind Kind => kind;

    public string Name => item.Name;

    public AssetLink[] Links => item.Links;

    /// <summary>The load that is on its way; null before and after.</summary>
    public AssetLoad? Load { get; set; }

    /// <summary>A load that has begun before anybody asked for the asset (<see cref="EarlyAssets"/>).</summary>
    public AssetLoad? EarlyLoad { get; set; }

    /// <summary>The data could not be read. It is not tried again while the bundle is open.</summary>
    public bool IsBroken { get; set; }

    /// <summary>The loaded asset, or null: never loaded, not complete yet, or destroyed.</summary>
    [BareReference]
    public EngineObject? Asset
    {
        get
        {
            if (loosened is not null) Hold();
            return Load is null ? asset.OrNull() : null;
        }
    }

    /// <summary>Another asset of the same name and another kind, behind this one.</summary>
    public AssetEntry? Next { get; set; }

    /// <summary>The same place with a state of its own, for what every load makes anew.</summary>
    public AssetEntry CreateTwin() => new(bundle, item, kind);

    public byte[] Read() => bundle.File.Read(item);

    public bool IsOf(Type type)
    {
        if (asset is not null) return type.IsInstanceOfType(asset);
        var own = item.TypeName.Length > 0 ? StoredTypeNames.Find(item.TypeName) : kind.Type;
        return type.IsAssignableFrom(own);
    }

    /// <summary>Takes over what the load has made. Others may have done so before.</summary>
    public void EndLoad()
    {
        if (Load is null) return;
        asset = Load.Asset;
        Load = EarlyLoad = null;
    }

    /// <summary>Lets go of the asset so that the collector can take it, unless somebody else holds it.</summary>
    public void Loosen()
    {
        if (asset is null || Load is not null) return;
        loosened = new WeakReference<EngineObject>(asset);
        asset = null;
    }

    /// <summary>Takes hold again of an asset that is still there.</summary>
    public void Hold()
    {
        if (loosened is not null && loosened.TryGetTarget(out var kept)) asset = kept;
        loosened = null;
    }

    public override string ToString() => $"{bundle.Name}: {item.Name}";
}
