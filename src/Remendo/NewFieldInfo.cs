using System.Reflection;
using System.Runtime.CompilerServices;

namespace Remendo.Core;

/// <summary>A field that a patch gives to an old class. Its values lie beside the objects, and go with them.</summary>
public sealed class NewFieldInfo
{
    private static readonly List<NewFieldInfo> all = [];

    private object? values;

    /// <summary>Gives the first value for objects that are older than the patch, or null.</summary>
    internal MethodInfo? First { get; set; }

    /// <summary>Patched code knows the field by the number.</summary>
    internal static int Add(NewFieldInfo field)
    {
        all.Add(field);
        return all.Count - 1;
    }

    /// <summary>Where an object has its value.</summary>
    public static ref T Of<T>(object owner, int field) => ref all[field].Find<T>(owner).Value!;

    public static void Set<T>(object owner, T value, int field) => Of<T>(owner, field) = value;

    private StrongBox<T> Find<T>(object owner)
    {
        var table = (ConditionalWeakTable<object, StrongBox<T>>)LazyInitializer.EnsureInitialized(ref values, static () => new ConditionalWeakTable<object, StrongBox<T>>());
        return table.TryGetValue(owner, out var value) ? value : table.GetValue(owner, _ => new StrongBox<T>(First is null ? default! : First.CreateDelegate<Func<T>>()()));
    }
}
