using System.Collections.Concurrent;
using System.Linq.Expressions;

namespace Engine.Objects;

/// <summary>Creates components by run-time type, at the speed of a plain <c>new</c> after the first.</summary>
internal static class ComponentFactory
{
    private static readonly ConcurrentDictionary<Type, Func<Component>> constructors = new();

    public static Component Create(Type type) => constructors.GetOrAdd(type, Compile)();

    /// <summary>Compiles what the first creation would have to wait for. Any thread may do so.</summary>
    public static void Prepare(Type type)
    {
        if (!constructors.ContainsKey(type) && CanCreate(type)) constructors.GetOrAdd(type, Compile);
    }

    private static bool CanCreate(Type type) =>
        !type.IsAbstract && typeof(Component).IsAssignableFrom(type) && type.GetConstructor(Type.EmptyTypes) is not null;

    private static Func<Component> Compile(Type type)
    {
        if (!CanCreate(type))
            throw new ArgumentException($"{type.FullName} is not a component that can be added: it needs to be a concrete Component with a constructor without arguments.");
        return Expression.Lambda<Func<Component>>(Expression.New(type)).Compile();
    }
}
