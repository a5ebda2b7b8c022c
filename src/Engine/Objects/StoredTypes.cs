using System.Collections.Concurrent;
using System.Reflection;

namespace Engine.Objects;

/// <summary>Decides which types of values templates, scenes and data assets can store.</summary>
internal static class StoredTypes
{
    private static readonly ConcurrentDictionary<Type, bool> plain = new();

    /// <summary>
    /// Whether values of a type can be stored: numbers, texts, maths types, curves, gradients, references to engine objects, records,
    /// and lists and arrays of these.
    /// </summary>
    public static bool CanStore(Type type)
    {
        if (ElementOf(type) is { } element) return CanStore(element);
        if (Nullable.GetUnderlyingType(type) is { } optional) return IsSimple(optional) || IsRecord(optional);
        return IsSimple(type) || IsRecord(type) || IsReference(type) || type == typeof(AnimationCurve) || type == typeof(Gradient);
    }

    /// <summary>
    /// Whether values of a type refer to an engine object. When a tree is copied, references within it lead to the copy's own parts.
    /// </summary>
    public static bool IsReference(Type type) => typeof(EngineObject).IsAssignableFrom(type);

    public static bool IsRecord(Type type) => type.IsDefined(typeof(RecordAttribute), inherit: true);

    /// <summary>Returns the element type of a list or an array; null for other types.</summary>
    public static Type? ElementOf(Type type)
    {
        if (type.IsSZArray) return type.GetElementType();
        return type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0] : null;
    }

    /// <summary>Whether assigning a value copies it completely, without shared mutable parts.</summary>
    public static bool IsPlain(Type type) => type == typeof(string) || (type.IsValueType && plain.GetOrAdd(type, HoldsOnlyPlain));

    private static bool IsSimple(Type type) =>
        type == typeof(string) || type.IsEnum || (type.IsPrimitive && type != typeof(nint) && type != typeof(nuint))
        || (type.IsValueType && !type.IsGenericType && type.Namespace is "System.Numerics" or "Engine.Maths");

    private static bool HoldsOnlyPlain(Type type) =>
        type.IsPrimitive || type.IsEnum
        || type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic).All(field => IsPlain(field.FieldType));
}
