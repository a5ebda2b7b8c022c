using System.Collections.Concurrent;
using System.Reflection;

namespace Engine.Objects;

/// <summary>Creates components by run-time type.</summary>
internal static class ComponentFactory
{
    private static readonly ConcurrentDictionary<Type, bool> known = new();

    public static Component Create(Type type)
    {
        if (!known.GetOrAdd(type, CanCreate))
            throw new ArgumentException($"{type.FullName} is not a component that can be added: it needs to be a concrete Component with a constructor without arguments.");
        return (Component)Activator.CreateInstance(type, BindingFlags.Public | BindingFlags.Instance | BindingFlags.DoNotWrapExceptions, null, null, null)!;
    }

    private static bool CanCreate(Type type) =>
        !type.IsAbstract && typeof(Component).IsAssignableFrom(type) && type.GetConstructor(Type.EmptyTypes) is not null;
}
