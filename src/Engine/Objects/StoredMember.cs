using System.Linq.Expressions;
using System.Reflection;

namespace Engine.Objects;

/// <summary>A field or property that is serialized in templates, scenes and data assets.</summary>
public sealed class StoredMember
{
    private readonly FieldInfo? field;
    private readonly PropertyInfo? property;
    private readonly PropertyWriter? writer;

    /// <summary>The member that holds the record, if this one belongs to a flattened record (<see cref="SpreadAttribute"/>).</summary>
    private readonly StoredMember? record;

    internal StoredMember(MemberInfo member, StoredMember? record = null)
    {
        this.record = record;
        field = member as FieldInfo;
        property = member as PropertyInfo;
        Name = member.Name;
        Type = field?.FieldType ?? property!.PropertyType;
        Owner = member.DeclaringType!;
        if (!Owner.IsValueType && property?.SetMethod is { } setter) writer = PropertyWriter.Of(Owner, Type, setter);
    }

    /// <summary>The name in the code, which identifies the member in asset bundles too, and regardless of case in recipes.</summary>
    public string Name { get; }

    public Type Type { get; }

    /// <summary>The type that declares the member.</summary>
    public Type Owner { get; }

    public object? GetValue(object owner)
    {
        if (record is not null) owner = record.GetValue(owner)!;
        return field is not null ? field.GetValue(owner) : property!.GetValue(owner);
    }

    public void SetValue(object owner, object? value)
    {
        if (record is not null)
        {
            object held = record.GetValue(owner)!;
            field!.SetValue(held, value);
            record.SetValue(owner, held);
        }
        else if (writer is not null) writer.Write(owner, value);
        else if (field is not null) field.SetValue(owner, value);
        else property!.SetValue(owner, value);
    }

    public override string ToString() => $"{Owner.Name}.{Name}";

    /// <summary>Returns an expression for the member of an owner of type <c>object</c>. Assignments also change a boxed struct.</summary>
    internal MemberExpression Access(Expression owner) => Expression.MakeMemberAccess(
        record is not null ? record.Access(owner) : Owner.IsValueType ? Expression.Unbox(owner, Owner) : Expression.Convert(owner, Owner),
        (MemberInfo?)field ?? property!);
}
