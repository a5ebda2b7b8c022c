using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;

namespace Engine.Objects;

/// <summary>The serialized members of a component, data asset or record type. Created once per type.</summary>
/// <remarks>
/// Members marked <see cref="StoredAttribute"/> are serialized. So are public writable fields and, in a record, public
/// auto-implemented properties, unless they are marked <see cref="RuntimeAttribute"/> or have a type that can't be serialized.
/// </remarks>
public sealed class TypeModel
{
    private const BindingFlags Declared =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly ConcurrentDictionary<Type, TypeModel> models = new();

    private readonly Dictionary<string, StoredMember> byName = [];
    private Action<object, object, TreeCopier>? copy;
    private bool isPrepared;

    private TypeModel(Type type)
    {
        Type = type;
        IsRecord = StoredTypes.IsRecord(type);
        foreach (var member in FindMembers(type)) byName[member.Name] = member;
        Members = [.. byName.Values];
    }

    public Type Type { get; }

    /// <summary>The serialized members: those of base types first; of each type its fields, then its properties, in the order of the code.</summary>
    public IReadOnlyList<StoredMember> Members { get; }

    internal bool IsRecord { get; }

    public static TypeModel Of(Type type) => models.GetOrAdd(type, static type => new TypeModel(type));

    /// <summary>Returns the serialized member with exactly the given name, or null.</summary>
    public StoredMember? Find(string name) => byName.GetValueOrDefault(name);

    /// <summary>Copies all stored values from one object of this type to another.</summary>
    internal void Copy(object source, object target, TreeCopier copier) => (copy ??= CompileCopy())(source, target, copier);

    /// <summary>Compiles the function that copies the stored values in advance, also for nested records and lists. Thread-safe.</summary>
    internal void PrepareCopy()
    {
        // Records may refer to each other in a cycle.
        if (isPrepared) return;
        isPrepared = true;
        copy ??= CompileCopy();
        foreach (var member in Members) TreeCopier.Prepare(member.Type);
    }

    private IEnumerable<StoredMember> FindMembers(Type type)
    {
        if (type.BaseType is { } parent && parent != typeof(object) && parent != typeof(ValueType))
            foreach (var member in FindMembers(parent)) yield return member;

        foreach (var member in type.GetMembers(Declared).OrderBy(member => member.MetadataToken))
        {
            if (!(member is FieldInfo field && IsStored(field) || member is PropertyInfo property && IsStored(property))) continue;
            var found = new StoredMember(member);
            if (!member.IsDefined(typeof(SpreadAttribute))) yield return found;
            else foreach (var part in found.Type.GetFields()) yield return new StoredMember(part, found);
        }
    }

    private static bool IsStored(FieldInfo field)
    {
        bool asked = field.IsDefined(typeof(StoredAttribute));
        if (!asked && (!field.IsPublic || field.IsInitOnly || field.IsDefined(typeof(RuntimeAttribute)))) return false;
        return IsStorable(field, field.FieldType, asked);
    }

    private bool IsStored(PropertyInfo property)
    {
        bool asked = property.IsDefined(typeof(StoredAttribute));
        if (!asked && !(IsRecord && HoldsValue(property))) return false;
        if (!property.CanRead || !property.CanWrite)
            throw new InvalidOperationException($"{property.DeclaringType!.Name}.{property.Name} is marked as stored, so it needs a getter and a setter.");
        return IsStorable(property, property.PropertyType, asked);
    }

    /// <summary>Whether a record may store a property by default: it is public, auto-implemented and not marked <see cref="RuntimeAttribute"/>.</summary>
    private static bool HoldsValue(PropertyInfo property) =>
        property.SetMethod is { IsPublic: true } && property.GetMethod is { IsPublic: true }
        && property.DeclaringType!.GetField($"<{property.Name}>k__BackingField", Declared) is { } field
        && !field.IsDefined(typeof(RuntimeAttribute));

    private static bool IsStorable(MemberInfo member, Type type, bool asked)
    {
        if (StoredTypes.CanStore(type)) return true;
        return asked
            ? throw new InvalidOperationException($"{member.DeclaringType!.Name}.{member.Name} is marked as stored, but values of type {type.Name} can't be serialized.")
            : false;
    }

    private Action<object, object, TreeCopier> CompileCopy()
    {
        var source = Expression.Parameter(typeof(object), "source");
        var target = Expression.Parameter(typeof(object), "target");
        var copier = Expression.Parameter(typeof(TreeCopier), "copier");
        var steps = Members.Select(Expression (member) =>
            Expression.Assign(member.Access(target), TreeCopier.CopyOf(member.Access(source), copier)));
        var body = Expression.Block(typeof(void), steps.DefaultIfEmpty(Expression.Empty()));
        return Expression.Lambda<Action<object, object, TreeCopier>>(body, source, target, copier).Compile();
    }
}
