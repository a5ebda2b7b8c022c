using Mono.Cecil;
using Mono.Cecil.Cil;

namespace Patcher;

/// <summary>Compares a build with the released one, and lists what a patch has to contain.</summary>
internal sealed class Changes
{
    /// <summary>The names of the generated class with the script bindings, and of the attribute that exposes members to scripts.</summary>
    private const string Bindings = "ScriptBindings", ForScripts = "ExposedAttribute";

    private readonly Build released;
    private readonly Build changed;

    public Changes(Build released, Build changed)
    {
        (this.released, this.changed) = (released, changed);
        foreach (var type in changed.Types.Values.Where(static type => !Build.IsGenerated(type)))
            foreach (var member in (IsOld(type) ? MembersOf(type) : [type]).Where(IsNewToScripts)) Refuse(member, "is new, and scripts would not find it");

        // The script bindings change with their members, which have been reported already.
        bool isNewToScripts = Refused.Count > 0;
        foreach (var (name, type) in changed.Types)
            if (!Build.IsGenerated(type) && released.Types.TryGetValue(name, out var old) && !(isNewToScripts && name.Contains(Bindings))) Compare(old, type);
        foreach (var library in changed.Module.AssemblyReferences)
            if (released.IdOf(library) is { } id && changed.IdOf(library) is { } other && id != other) Refused.Add($"{library.Name}.dll has changed, too.");
    }

    /// <summary>The changed methods, with their numbers in the released build.</summary>
    public List<(MethodDefinition Method, int MapId)> Methods { get; } = [];

    /// <summary>Messages about changes that a patch can't make.</summary>
    public List<string> Refused { get; } = [];

    /// <summary>Messages about differences that remain between the patched game and the changed build.</summary>
    public List<string> Notes { get; } = [];

    /// <summary>The initial values of new fields, as methods without parameters that were extracted from the constructors.</summary>
    public Dictionary<FieldDefinition, MethodDefinition> InitialValues { get; } = [];

    public TypeReference ObjectType => changed.Module.TypeSystem.Object;

    /// <summary>Whether the released game has the type. Compiler-generated types count as new, since their numbering may differ between builds.</summary>
    public bool IsOld(TypeDefinition type) => !Build.IsGenerated(type) && released.Types.ContainsKey(type.FullName);

    public bool IsOld(FieldDefinition field) => released.Types.GetValueOrDefault(field.DeclaringType.FullName)?.Fields.Any(one => one.Name == field.Name) == true;

    public bool IsOld(MethodDefinition method) => (!Build.IsGenerated(method) || !method.HasBody) && released.Methods.ContainsKey(Build.KeyOf(method));

    private void Compare(TypeDefinition old, TypeDefinition type)
    {
        if (old.BaseType?.FullName != type.BaseType?.FullName || !InterfacesOf(old).SetEquals(InterfacesOf(type)))
            Refuse(type, "has another base class or other interfaces");
        CompareMarks(old, type);
        foreach (var field in type.Fields) Compare(old, field);
        foreach (var property in type.Properties)
            if (old.Properties.FirstOrDefault(one => one.FullName == property.FullName) is { } known) CompareMarks(known, property);
        if (TextOf(InitializerOf(type)) != TextOf(InitializerOf(old))) Refuse(type, "has another static constructor");
        foreach (var method in type.Methods.Where(static method => method.Name != ".cctor" && !Build.IsGenerated(method))) Compare(method);
        foreach (var gone in old.Methods.Where(method => method.IsVirtual && !changed.Methods.ContainsKey(Build.KeyOf(method)))) Refuse(gone, "was removed, but other code may call it");
    }

    private static IEnumerable<IMemberDefinition> MembersOf(TypeDefinition type) => [.. type.Fields, .. type.Properties, .. type.Events, .. type.Methods];

    private bool IsNewToScripts(IMemberDefinition member) =>
        member.CustomAttributes.Any(static mark => mark.AttributeType.Name == ForScripts)
        && (member is TypeDefinition || MembersOf(released.Types[member.DeclaringType.FullName]).All(old => old.FullName != member.FullName));

    private static MethodDefinition? InitializerOf(TypeDefinition type) => type.Methods.FirstOrDefault(static method => method.Name == ".cctor");

    /// <summary>Refuses changed attributes: a patch can't replace those of an existing member.</summary>
    private void CompareMarks(IMemberDefinition old, IMemberDefinition member)
    {
        if (!MarksOf(old).SetEquals(MarksOf(member))) Refuse(member, "has other attributes");
    }

    /// <summary>Returns the attributes of a member, except for those that only compilers and debuggers read.</summary>
    private static HashSet<string> MarksOf(IMemberDefinition member) =>
        [.. member.CustomAttributes
            .Where(static mark => mark.AttributeType.Namespace is not ("System.Runtime.CompilerServices" or "System.Diagnostics" or "System.Diagnostics.CodeAnalysis") && mark.AttributeType.Name != nameof(ObsoleteAttribute))
            .Select(static mark => $"{mark.Constructor.FullName} {Convert.ToHexString(mark.GetBlob())}")];

    private static HashSet<string> InterfacesOf(TypeDefinition type) => [.. type.Interfaces.Select(static one => one.InterfaceType.FullName)];

    private void Compare(TypeDefinition old, FieldDefinition field)
    {
        if (old.Fields.FirstOrDefault(one => one.Name == field.Name) is { } known)
        {
            if (known.FieldType.FullName != field.FieldType.FullName || known.IsStatic != field.IsStatic) Refuse(field, "has another type");
            if (old.IsEnum && !Equals(known.Constant, field.Constant)) Refuse(field, "has another value");
            CompareMarks(known, field);
            return;
        }

        if (field.IsLiteral)
        {
            if (old.IsEnum) Notes.Add($"{field.FullName} is new: converted to a string, it is its number.");
        }
        else if (old.IsValueType && !field.IsStatic) Refuse(field, "is new in a struct");
        else if (old.HasGenericParameters) Refuse(field, "is new in a generic class");
        else if (field.CustomAttributes.Any(static mark => mark.AttributeType.Name == nameof(ThreadStaticAttribute))) Refuse(field, "is new, and each thread would need its own");
        else if (FieldInitializer.Find(field) is { } first)
        {
            if (!first.IsWhole) Refuse(field, "is new, and its initial value is computed together with others");
            else if (first.ToMethod() is { } value) InitialValues[field] = value;
            if (field.IsStatic) first.Remove();
        }
    }

    private void Compare(MethodDefinition method)
    {
        if (!released.Methods.TryGetValue(Build.KeyOf(method), out var old))
        {
            // Other new methods may call a new one, but existing code wouldn't call a new override.
            if (method.IsVirtual) Refuse(method, "is new, and existing code would not call it");
            return;
        }

        CompareMarks(old, method);
        if (!method.HasBody || Fingerprint.Of(old) == Fingerprint.Of(method)) return;
        if (released.MapIds.TryGetValue(old, out int id)) Methods.Add((method, id));
        else Refuse(method, "was not woven");
    }

    private void Refuse(IMemberDefinition member, string why) => Refused.Add($"{member.FullName} {why}.");

    /// <summary>
    /// Returns the fingerprint of a static constructor; empty when it does nothing. Removes instructions that only set a field to its default.
    /// </summary>
    private static string TextOf(MethodDefinition? initializer)
    {
        if (initializer is null) return "";
        var all = initializer.Body.Instructions;
        for (int i = all.Count - 2; i >= 0; i--)
        {
            // Setting a field to its default has no effect.
            object? field = (all[i].OpCode.Code, all[i + 1].OpCode.Code) switch
            {
                (Code.Ldnull, Code.Stsfld) => all[i + 1].Operand,
                (Code.Ldsflda, Code.Initobj) => all[i].Operand,
                _ => null,
            };
            if (field is null || all.Take(i).Any(one => one.Operand == field)) continue;
            all.RemoveAt(i);
            all.RemoveAt(i);
        }

        return all.Count == 1 ? "" : Fingerprint.Of(initializer);
    }
}
