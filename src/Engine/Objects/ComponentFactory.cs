using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Runtime.ExceptionServices;

namespace Engine.Objects;

/// <summary>Creates components by run-time type.</summary>
internal static class ComponentFactory
{
    private static readonly ConcurrentDictionary<Type, bool> prepared = new();

    public static Component Create(Type type)
    {
        try
        {
            if (type.IsSubclassOf(typeof(Component))) return (Component)Activator.CreateInstance(type)!;
        }
        catch (MissingMethodException)
        {
            // The exception below explains this too.
        }
        catch (TargetInvocationException exception) when (exception.InnerException is { } cause)
        {
            ExceptionDispatchInfo.Throw(cause);
        }

        throw new ArgumentException($"{type.FullName} is not a component that can be added: it needs to be a concrete Component with a constructor without arguments.");
    }

    /// <summary>Compiles the constructor of a component type in advance, so that the first creation doesn't wait for it. Thread-safe.</summary>
    public static void Prepare(Type type)
    {
        if (!prepared.TryAdd(type, true) || type is { IsAbstract: true } or { IsGenericType: true }) return;
        if (type.GetConstructor(Type.EmptyTypes) is { } constructor) RuntimeHelpers.PrepareMethod(constructor.MethodHandle);
    }
}
