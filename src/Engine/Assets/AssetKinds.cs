using System.Collections.Concurrent;

namespace Engine.Assets;

/// <summary>The registry of asset types: those of the engine, which are found by reflection, and those registered by <see cref="Add"/>.</summary>
public static class AssetKinds
{
    private static readonly ConcurrentDictionary<string, AssetKind> kinds = new(FindOwn());

    public static IEnumerable<AssetKind> All => kinds.Values;

    public static void Add(AssetKind kind) => kinds[kind.Name] = kind;

    public static AssetKind? Find(string name) => kinds.GetValueOrDefault(name);

    /// <summary>Returns the asset type for an object: the one with the most derived matching class. Throws if none matches.</summary>
    public static AssetKind Of(EngineObject asset)
    {
        AssetKind? nearest = null;
        foreach (var kind in kinds.Values)
            if (kind.Type.IsInstanceOfType(asset) && (nearest is null || kind.Type.IsSubclassOf(nearest.Type))) nearest = kind;
        return nearest ?? throw new NotSupportedException($"{asset} has no known asset type.");
    }

    private static IEnumerable<KeyValuePair<string, AssetKind>> FindOwn() =>
        from type in typeof(AssetKinds).Assembly.GetTypes()
        where type.IsSubclassOf(typeof(AssetKind)) && !type.IsAbstract
        let kind = (AssetKind)Activator.CreateInstance(type, nonPublic: true)!
        select KeyValuePair.Create(kind.Name, kind);
}
