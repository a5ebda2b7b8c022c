using System.Collections.Concurrent;

namespace Engine.Assets;

/// <summary>Knows every <see cref="AssetKind"/>. Those of the engine layer are found by themselves, others are added.</summary>
public static class AssetKinds
{
    private static readonly ConcurrentDictionary<string, AssetKind> kinds = new(FindOwn());

    public static IEnumerable<AssetKind> All => kinds.Values;

    public static void Add(AssetKind kind) => kinds[kind.Name] = kind;

    public static AssetKind? Find(string name) => kinds.GetValueOrDefault(name);

    private static IEnumerable<KeyValuePair<string, AssetKind>> FindOwn() =>
        from type in typeof(AssetKinds).Assembly.GetTypes()
        where type.IsSubclassOf(typeof(AssetKind)) && !type.IsAbstract
        let kind = (AssetKind)Activator.CreateInstance(type, nonPublic: true)!
        select KeyValuePair.Create(kind.Name, kind);
}
