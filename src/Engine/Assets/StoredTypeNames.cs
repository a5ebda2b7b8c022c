using System.Collections.Concurrent;
using System.Reflection;

namespace Engine.Assets;

/// <summary>The names of component, data asset and record types in serialized data: the assembly, then the full name.</summary>
internal static class StoredTypeNames
{
    private static readonly ConcurrentDictionary<string, Type> found = new();

    public static string Of(Type type) => $"{type.Assembly.GetName().Name}:{type.FullName}";

    /// <summary>Returns the type for a name, or null if there is none that may be serialized.</summary>
    public static Type? Find(string name)
    {
        if (found.TryGetValue(name, out var known)) return known;
        int colon = name.IndexOf(':');
        if (colon < 0 || FindModule(name[..colon])?.GetType(name[(colon + 1)..]) is not { } type || !MayBeStored(type)) return null;
        return found[name] = type;
    }

    /// <summary>Whether serialized data may create objects of this type. Restricted, since such data is also downloaded.</summary>
    private static bool MayBeStored(Type type) =>
        !type.IsAbstract && (type.IsSubclassOf(typeof(Component)) || type.IsSubclassOf(typeof(DataAsset)) || StoredTypes.IsRecord(type));

    private static Assembly? FindModule(string name)
    {
        // The game's assembly is loaded by path, where Assembly.Load doesn't find it.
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
