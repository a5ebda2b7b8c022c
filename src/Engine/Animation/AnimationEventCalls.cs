using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;

namespace Engine.Animation;

/// <summary>Calls the methods that animation events name. Only those marked with <see cref="CalledByClipsAttribute"/> can be called.</summary>
public static class AnimationEventCalls
{
    private static readonly ConcurrentDictionary<Type, Dictionary<string, Action<Component, ClipEvent>>> lists = new();

    /// <summary>Compiles the calls for a component type ahead of time, so that its first animation event doesn't wait for it. Thread-safe.</summary>
    internal static void Prepare(Type type) => lists.GetOrAdd(type, Read);

    /// <summary>Calls the event's method on all components of an object that have it.</summary>
    public static void Call(GameObject target, in ClipEvent call)
    {
        for (int i = 0; i < target.Components.Count; i++) Call(target.Components[i], call);
    }

    /// <summary>
    /// Calls the event's method on a component, and logs its exceptions. Returns false when the component has no method of that name with a
    /// <see cref="CalledByClipsAttribute"/>.
    /// </summary>
    public static bool Call(Component target, in ClipEvent call)
    {
        if (!lists.GetOrAdd(target.GetType(), Read).TryGetValue(call.Method, out var method)) return false;
        try
        {
            method(target, call);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, target);
        }

        return true;
    }

    /// <summary>Returns the methods of a type that animation events may call, by name. Includes private ones of its base classes.</summary>
    private static Dictionary<string, Action<Component, ClipEvent>> Read(Type type)
    {
        var found = new Dictionary<string, Action<Component, ClipEvent>>();
        for (var at = type; at is not null && at != typeof(Component); at = at.BaseType)
            foreach (var method in at.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (method.IsDefined(typeof(CalledByClipsAttribute)) && !found.ContainsKey(method.Name)) found.Add(method.Name, Compile(method));
        return found;
    }

    private static Action<Component, ClipEvent> Compile(MethodInfo method)
    {
        var target = Expression.Parameter(typeof(Component));
        var call = Expression.Parameter(typeof(ClipEvent));
        var arguments = method.GetParameters().Select(parameter => Argument(call, parameter.ParameterType));
        var body = Expression.Call(Expression.Convert(target, method.DeclaringType!), method, arguments);
        return Expression.Lambda<Action<Component, ClipEvent>>(body, target, call).Compile();
    }

    private static Expression Argument(Expression call, Type type)
    {
        if (type == typeof(ClipEvent)) return call;
        if (type == typeof(string)) return Expression.Property(call, nameof(ClipEvent.Text));
        return Expression.Convert(Expression.Property(call, nameof(ClipEvent.Number)), type);
    }
}
