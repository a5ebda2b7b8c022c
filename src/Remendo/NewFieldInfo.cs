using System.Reflection;
using System.Runtime.CompilerServices;

namespace Remendo.Core;

/// <summary>An instance field that a patch adds to an existing class. Its values are stored in a weak table and live as long as their objects.</summary>
public sealed class NewFieldInfo
{
    private static readonly List<NewFieldInfo> all = [];

    private object? values;

    /// <summary>The method that returns the value for an object in which the field was never set; null for the default of its type.</summary>
    internal MethodInfo? InitialValue { get; set; }

    /// <summary>Registers a field and returns its number, by which patched code refers to it.</summary>
    internal static int Add(NewFieldInfo field)
    {
        all.Add(field);
        return all.Count - 1;
    }

    /// <summary>Returns a reference to the value of an added field, given by its number. Patched code calls this, and <see cref="Set"/>.</summary>
    public static ref T Of<T>(object owner, int field) => ref all[field].Find<T>(owner).Value!;

    public static void Set<T>(object owner, T value, int field) => Of<T>(owner, field) = value;

    private StrongBox<T> Find<T>(object owner)
    {
        var table = (ConditionalWeakTable<object, StrongBox<T>>)LazyInitializer.EnsureInitialized(ref values, static () => new ConditionalWeakTable<object, StrongBox<T>>());
        return table.TryGetValue(owner, out var value) ? value : table.GetValue(owner, _ => new StrongBox<T>(InitialValue is null ? default! : InitialValue.CreateDelegate<Func<T>>()()));
    }
}
