namespace Engine.Assets;

/// <summary>The other assets that an asset refers to, by the numbers that its data uses.</summary>
public sealed class AssetLinks
{
    private readonly EngineObject?[] targets;

    internal AssetLinks(EngineObject?[] targets) => this.targets = targets;

    internal IReadOnlyList<EngineObject?> All => targets;

    /// <summary>The asset of a number; null for -1, for a missing one, and for one of another type.</summary>
    public T? Get<T>(int number) where T : EngineObject => (uint)number < targets.Length ? targets[number] as T : null;
}
