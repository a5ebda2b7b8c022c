using System.Reflection;

namespace Engine.Assets;

/// <summary>Describes the memory layout of a type whose values are stored as plain memory, to detect changes.</summary>
internal static class PlainSignature
{
    public static string Of(Type type)
    {
        if (type.IsEnum) return type.GetEnumUnderlyingType().Name;
        if (type.IsPrimitive || !StoredTypes.IsRecord(type)) return type.Name;
        var fields = type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic).OrderBy(field => field.MetadataToken);
        return $"{{{string.Join(',', fields.Select(field => $"{field.Name}:{Of(field.FieldType)}"))}}}";
    }
}
