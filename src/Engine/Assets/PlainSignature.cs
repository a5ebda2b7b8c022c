using System.Reflection;

namespace Engine.Assets;

/// <summary>Describes the layout of values that are written as they lie in memory.</summary>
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
