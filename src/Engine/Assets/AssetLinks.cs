namespace Engine.Assets;

/// <summary>The other assets that an asset refers to, by the indices in its data.</summary>
public sealed class AssetLinks
{
    private readonly EngineObject?[] targets;

    internal AssetLinks(EngineObject?[] targets) => this.targets = targets;

    internal IReadOnlyList<EngineObject?> All => targets;

    /// <summary>Returns the asset at an index; null for -1, for a missing asset, and for one of another type.</summary>
    public T? Get<T>(int number) where T : EngineObject => (uint)number < targets.Length ? targets[number] as T : null;
}
