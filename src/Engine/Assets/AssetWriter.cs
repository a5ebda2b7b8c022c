namespace Engine.Assets;

/// <summary>Collects the serialized data of one asset, and the other assets that it refers to.</summary>
public sealed class AssetWriter
{
    private readonly Dictionary<EngineObject, int> links = new(ReferenceEqualityComparer.Instance);

    public DataWriter Data { get; } = new();

    /// <summary>The assets that the written asset refers to, in the order of their indices.</summary>
    internal IReadOnlyCollection<EngineObject> Links => links.Keys;

    /// <summary>Writes a reference to another asset, or null, for <see cref="AssetData.ReadLink"/>.</summary>
    public void WriteLink(EngineObject? target) => Data.WriteCount(target ? NumberOf(target) + 1 : 0);

    internal int NumberOf(EngineObject target)
    {
        if (!links.TryGetValue(target, out int number)) links.Add(target, number = links.Count);
        return number;
    }
}
