namespace Engine.Assets;

/// <summary>A kind of asset: how its packed bytes become an object.</summary>
public abstract class AssetKind
{
    /// <summary>A short word in lower case. Bundles use it, so it stays.</summary>
    public abstract string Name { get; }

    /// <summary>The class of the assets, or the one they all derive from.</summary>
    public abstract Type Type { get; }

    /// <summary>Whether assets come with a name of their own, or are called like their place in the bundle.</summary>
    internal virtual bool NamesItself => false;

    internal abstract object DecodeAny(AssetData data);

    internal abstract EngineObject CreateAny(object decoded, AssetLinks links);

    internal abstract EngineObject? CreateAnyStandIn();

    internal abstract void EncodeAny(EngineObject asset, AssetWriter to);

    /// <summary>Goes on filling an asset until it is complete or the budget is spent. True when it is complete.</summary>
    internal abstract bool FillAny(EngineObject asset, object decoded, AssetLinks links, LoadBudget budget);
}

/// <summary>A kind whose assets take work that any thread can do, and then a short step on the main thread.</summary>
public abstract class AssetKind<TAsset, TDecoded> : AssetKind where TAsset : EngineObject where TDecoded : class
{
    public override Type Type => typeof(TAsset);

    /// <summary>Makes what can be made on any thread: the longer part of the work belongs here.</summary>
    protected abstract TDecoded Decode(AssetData data);

    /// <summary>Makes the asset. What it refers to is there, unless the two refer to each other.</summary>
    protected abstract TAsset Create(TDecoded decoded, AssetLinks links);

    /// <summary>For assets that may refer to each other: gives them what they refer to once all of that exists.</summary>
    protected virtual void Fill(TAsset asset, TDecoded decoded, AssetLinks links)
    {
    }

    /// <summary>Something that can be seen in the place of an asset whose data is damaged; null for nothing.</summary>
    protected virtual TAsset? CreateStandIn() => null;

    /// <summary>Writes what <see cref="Decode"/> reads. Only kinds that are packed from finished objects need it.</summary>
    protected virtual void Encode(TAsset asset, AssetWriter to) => throw new NotSupportedException($"{asset} can't be packed as it is.");

    /// <summary>For large assets: fills some of it and answers whether it is complete.</summary>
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

/// <summary>A kind whose assets can be made whole on any thread.</summary>
public abstract class AssetKind<TAsset> : AssetKind<TAsset, TAsset> where TAsset : EngineObject
{
    protected sealed override TAsset Create(TAsset decoded, AssetLinks links) => decoded;
}
