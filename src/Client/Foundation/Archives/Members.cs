using System.Reflection;

namespace KX.Utility;

/// <summary>Copies values between objects of different types.</summary>
internal static class Members
{
    /// <summary>Copies the public fields and properties that both types have under the same name. Throws if a value can't be set.</summary>
    public static void Copy<TTarget, TSource>(TSource from, ref TTarget to) where TSource : notnull where TTarget : notnull
    {
        object target = to;
        foreach (var member in typeof(TTarget).GetMembers())
        {
            var same = from.GetType().GetMember(member.Name, MemberTypes.Field | MemberTypes.Property, BindingFlags.Instance | BindingFlags.Public);
            if (same is not [var source]) continue;
            object? value = source is FieldInfo field ? field.GetValue(from) : ((PropertyInfo)source).GetValue(from);
            if (member is FieldInfo toField) toField.SetValue(target, value);
            else if (member is PropertyInfo toProperty) toProperty.SetValue(target, value);
        }

        to = (TTarget)target;
    }
}
