namespace Engine.Assets;

/// <summary>An asset type: defines how the serialized data becomes an object.</summary>
public abstract class AssetKind
{
    /// <summary>A short lower-case name. It is stored in bundles, so it must not change.</summary>
    public abstract string Name { get; }

    /// <summary>The class of the assets, or their common base class.</summary>
    public abstract Type Type { get; }

    /// <summary>Whether the asset is created with its name. Otherwise it is named after the last part of its path in the bundle.</summary>
    internal virtual bool NamesItself => false;

    internal abstract object DecodeAny(AssetData data);

    internal abstract EngineObject CreateAny(object decoded, AssetLinks links);

    internal abstract EngineObject? CreateAnyStandIn();

    internal abstract void EncodeAny(EngineObject asset, AssetWriter to);

    /// <summary>Continues to set an asset's references and values, until the budget is spent. Returns whether the asset is complete.</summary>
    internal abstract bool FillAny(EngineObject asset, object decoded, AssetLinks links, LoadBudget budget);
}

/// <summary>An asset type with a decoding step for background threads, and a short creation step on the main thread.</summary>
public abstract class AssetKind<TAsset, TDecoded> : AssetKind where TAsset : EngineObject where TDecoded : class
{
    public override Type Type => typeof(TAsset);

    /// <summary>Decodes the data on any thread. Expensive work belongs here.</summary>
    protected abstract TDecoded Decode(AssetData data);

    /// <summary>Creates the asset on the main thread. The assets it refers to already exist, except for circular references.</summary>
    protected abstract TAsset Create(TDecoded decoded, AssetLinks links);

    /// <summary>Completes the asset after all assets that it refers to have been created. Circular references are set here.</summary>
    protected virtual void Fill(TAsset asset, TDecoded decoded, AssetLinks links)
    {
    }

    /// <summary>Returns a visible placeholder for an asset that can't be loaded; null for none.</summary>
    protected virtual TAsset? CreateStandIn() => null;

    /// <summary>Serializes an asset for <see cref="Decode"/>. Only needed if the packer creates instances of the type.</summary>
    protected virtual void Encode(TAsset asset, AssetWriter to) => throw new NotSupportedException($"{asset} can't be packed: its asset type has no encoder.");

    /// <summary>Sets references and values until the budget is spent, for large assets. Returns whether the asset is complete.</summary>
    private protected virtual bool FillSome(TAsset asset, TDecoded decoded, AssetLinks links, LoadBudget budget)
    {
        Fill(asset, decoded, links);
        return true;
    }

    internal sealed override object DecodeAny(AssetData data) => Decode(data);

    internal sealed override EngineObject CreateAny(object decoded, AssetLinks links) => Create((TDecoded)decoded, links);

    internal sealed override EngineObject? CreateAnyStandIn() => CreateStandIn();

    internal sealed override void EncodeAny(EngineObject asset, AssetWriter to) => Encode((TAsset)asset, to);

    internal sealed override bool FillAny(EngineObject asset, object decoded, AssetLinks links, LoadBudget budget) =>
        FillSome((TAsset)asset, (TDecoded)decoded, links, budget);
}

/// <summary>An asset type whose objects can be created completely on any thread.</summary>
public abstract class AssetKind<TAsset> : AssetKind<TAsset, TAsset> where TAsset : EngineObject
{
    protected sealed override TAsset Create(TAsset decoded, AssetLinks links) => decoded;
}
