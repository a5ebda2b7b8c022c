using Mono.Cecil;
using Mono.Cecil.Cil;

namespace Patcher;

/// <summary>Compares a build with the released one.</summary>
internal sealed class Changes
{
    /// <summary>The generated class by which scripts find the members that are marked for them.</summary>
    private const string Bindings = "ScriptBindings", ForScripts = "ExposedAttribute";

    private readonly Build released;
    private readonly Build changed;

    public Changes(Build released, Build changed)
    {
        (this.released, this.changed) = (released, changed);
        foreach (var type in changed.Types.Values.Where(static type => !Build.IsGenerated(type)))
            foreach (var member in (IsOld(type) ? MembersOf(type) : [type]).Where(IsNewToScripts)) Refuse(member, "is new, and scripts would not find it");

        // What binds members to scripts is made of them, and they have been named.
        bool isNewToScripts = Refused.Count > 0;
        foreach (var (name, type) in changed.Types)
            if (!Build.IsGenerated(type) && released.Types.TryGetValue(name, out var old) && !(isNewToScripts && name.Contains(Bindings))) Compare(old, type);
        foreach (var library in changed.Module.AssemblyReferences)
            if (released.IdOf(library) is { } id && changed.IdOf(library) is { } other && id != other) Refused.Add($"{library.Name}.dll has changed, too.");
    }

    /// <summary>The methods that are to be replaced, with their numbers in the released map.</summary>
    public List<(MethodDefinition Method, int MapId)> Methods { get; } = [];

    /// <summary>What no patch can do.</summary>
    public List<string> Refused { get; } = [];

    /// <summary>What a patch does otherwise than the changed game.</summary>
    public List<string> Notes { get; } = [];

    /// <summary>The first values of new fields: methods without parameters, cut out of the constructors.</summary>
    public Dictionary<FieldDefinition, MethodDefinition> FirstValues { get; } = [];

    public TypeReference ObjectType => changed.Module.TypeSystem.Object;

    /// <summary>Whether the released game has the type itself.</summary>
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
        if (TextOf(InitializerOf(type)) != TextOf(InitializerOf(old))) Refuse(type, "begins otherwise (its static constructor)");
        foreach (var method in type.Methods.Where(static method => method.Name != ".cctor" && !Build.IsGenerated(method))) Compare(method);
        foreach (var gone in old.Methods.Where(method => method.IsVirtual && !changed.Methods.ContainsKey(Build.KeyOf(method)))) Refuse(gone, "is gone, but others may call it");
    }

    private static IEnumerable<IMemberDefinition> MembersOf(TypeDefinition type) => [.. type.Fields, .. type.Properties, .. type.Events, .. type.Methods];

    private bool IsNewToScripts(IMemberDefinition member) =>
        member.CustomAttributes.Any(static mark => mark.AttributeType.Name == ForScripts)
        && (member is TypeDefinition || MembersOf(released.Types[member.DeclaringType.FullName]).All(old => old.FullName != member.FullName));

    private static MethodDefinition? InitializerOf(TypeDefinition type) => type.Methods.FirstOrDefault(static method => method.Name == ".cctor");

    /// <summary>Whoever reads the attributes of something old finds those that were released.</summary>
    private void CompareMarks(IMemberDefinition old, IMemberDefinition member)
    {
        if (!MarksOf(old).SetEquals(MarksOf(member))) Refuse(member, "has other attributes");
    }

    /// <summary>Without what is there for compilers and debuggers only.</summary>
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
            if (old.IsEnum) Notes.Add($"{field.FullName} is new: as a text, it is its number.");
        }
        else if (old.IsValueType && !field.IsStatic) Refuse(field, "is new in a struct");
        else if (old.HasGenericParameters) Refuse(field, "is new in a generic class");
        else if (field.CustomAttributes.Any(static mark => mark.AttributeType.Name == nameof(ThreadStaticAttribute))) Refuse(field, "is new, and each thread would need its own");
        else if (FirstValue.Find(field) is { } first)
        {
            if (!first.IsWhole) Refuse(field, "is new, and its first value is made together with others");
            else if (first.ToMethod() is { } value) FirstValues[field] = value;
            if (field.IsStatic) first.Cut();
        }
    }

    private void Compare(MethodDefinition method)
    {
        if (!released.Methods.TryGetValue(Build.KeyOf(method), out var old))
        {
            // Another new method may call it; but nobody who was there before would find it.
            if (method.IsVirtual) Refuse(method, "is new, and would have to be found by old code");
            return;
        }

        CompareMarks(old, method);
        if (!method.HasBody || Fingerprint.Of(old) == Fingerprint.Of(method)) return;
        if (released.MapIds.TryGetValue(old, out int id)) Methods.Add((method, id));
        else Refuse(method, "was not woven");
    }

    private void Refuse(IMemberDefinition member, string why) => Refused.Add($"{member.FullName} {why}.");

    /// <summary>A static constructor that does nothing is like none.</summary>
    private static string TextOf(MethodDefinition? initializer)
    {
        if (initializer is null) return "";
        var all = initializer.Body.Instructions;
        for (int i = all.Count - 2; i >= 0; i--)
        {
            // All fields begin with nothing in them.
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
