using System.Collections.Concurrent;
using System.Reflection;

namespace Engine.Assets;

/// <summary>How packed data names the types of components, data assets and records: the module, then the full name.</summary>
internal static class StoredTypeNames
{
    private static readonly ConcurrentDictionary<string, Type> found = new();

    public static string Of(Type type) => $"{type.Assembly.GetName().Name}:{type.FullName}";

    /// <summary>The type of a name, or null when the code has none that may be stored.</summary>
    public static Type? Find(string name)
    {
        if (found.TryGetValue(name, out var known)) return known;
        int colon = name.IndexOf(':');
        if (colon < 0 || FindModule(name[..colon])?.GetType(name[(colon + 1)..]) is not { } type || !MayBeStored(type)) return null;
        return found[name] = type;
    }

    /// <summary>Packed data comes over the network too, so it creates nothing but what is meant to be stored.</summary>
    private static bool MayBeStored(Type type) =>
        !type.IsAbstract && (type.IsSubclassOf(typeof(Component)) || type.IsSubclassOf(typeof(DataAsset)) || StoredTypes.IsRecord(type));

    private static Assembly? FindModule(string name)
    {
        // The game's own module is loaded by path, where the usual search would not look.
        foreach (var module in AppDomain.CurrentDomain.GetAssemblies())
            if (module.GetName().Name == name) return module;
        try
        {
            return Assembly.Load(new AssemblyName(name));
        }
        catch (IOException)
        {
            return null;
        }
    }
}
