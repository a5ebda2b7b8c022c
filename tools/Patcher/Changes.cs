using Mono.Cecil;
using Mono.Cecil.Cil;

namespace Patcher;

/// <summary>Compares a build with the released one.</summary>
internal sealed class Changes
{
    private readonly Build released;
    private readonly Build changed;

    public Changes(Build released, Build changed)
    {
        (this.released, this.changed) = (released, changed);
        foreach (var (name, type) in changed.Types)
            if (!Build.IsGenerated(type) && released.Types.TryGetValue(name, out var old)) Compare(old, type);
    }

    /// <summary>The methods that are to be replaced, with their numbers in the released map.</summary>
    public List<(MethodDefinition Method, int MapId)> Methods { get; } = [];

    /// <summary>What no patch can do.</summary>
    public List<string> Refused { get; } = [];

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
        foreach (var field in type.Fields) Compare(old, field);
        if (type.Methods.FirstOrDefault(static method => method.Name == ".cctor") is { } initializer && TextOf(initializer) != TextOf(old.Methods.FirstOrDefault(static method => method.Name == ".cctor")))
            Refuse(type, "begins otherwise (its static constructor)");
        foreach (var method in type.Methods.Where(static method => method.Name != ".cctor" && !Build.IsGenerated(method))) Compare(method);
        foreach (var gone in old.Methods.Where(method => method.IsVirtual && !changed.Methods.ContainsKey(Build.KeyOf(method)))) Refuse(gone, "is gone, but others may call it");
    }

    private static HashSet<string> InterfacesOf(TypeDefinition type) => [.. type.Interfaces.Select(static one => one.InterfaceType.FullName)];

    private void Compare(TypeDefinition old, FieldDefinition field)
    {
        if (old.Fields.FirstOrDefault(one => one.Name == field.Name) is { } known)
        {
            if (known.FieldType.FullName != field.FieldType.FullName || known.IsStatic != field.IsStatic) Refuse(field, "has another type");
            return;
        }

        if (field.IsLiteral) return;
        if (old.IsValueType && !field.IsStatic) Refuse(field, "is new in a struct");
        else if (old.HasGenericParameters) Refuse(field, "is new in a generic class");
        else if (FindFirstValue(field) is { } first) FirstValues[field] = first;
    }

    private void Compare(MethodDefinition method)
    {
        if (!released.Methods.TryGetValue(Build.KeyOf(method), out var old))
        {
            // Another new method may call it; but nobody who was there before would find it.
            if (method.IsVirtual) Refuse(method, "is new, and would have to be found by old code");
            return;
        }

        if (!method.HasBody || Fingerprint.Of(old) == Fingerprint.Of(method)) return;
        if (released.MapIds.TryGetValue(old, out int id)) Methods.Add((method, id));
        else Refuse(method, "was not woven");
    }

    private void Refuse(IMemberDefinition member, string why) => Refused.Add($"{member.FullName} {why}.");

    /// <summary>A static constructor from which all is cut is like none.</summary>
    private static string TextOf(MethodDefinition? initializer) => initializer is null or { Body.Instructions.Count: 1 } ? "" : Fingerprint.Of(initializer);

    /// <summary>The compiler writes first values into the constructors, one field after the other.</summary>
    private static MethodDefinition? FindFirstValue(FieldDefinition field)
    {
        foreach (var constructor in field.DeclaringType.Methods.Where(method => method.IsConstructor && method.IsStatic == field.IsStatic))
        {
            var all = constructor.Body.Instructions;
            int end = all.TakeWhile(one => one.Operand != field || one.OpCode.Code is not (Code.Stfld or Code.Stsfld)).Count();
            if (end == all.Count) continue;
            int start = end;
            while (start > 0 && !(all[start - 1].Operand is FieldDefinition last && last.DeclaringType == field.DeclaringType && all[start - 1].OpCode.Code is Code.Stfld or Code.Stsfld)) start--;

            var value = new MethodDefinition($"first {field.Name}", MethodAttributes.Static, field.FieldType);
            foreach (var local in constructor.Body.Variables) value.Body.Variables.Add(new VariableDefinition(local.VariableType));
            // An object gets it for itself.
            foreach (var one in all.Skip(field.IsStatic ? start : start + 1).Take(end - start - (field.IsStatic ? 0 : 1))) value.Body.Instructions.Add(one);
            if (value.Body.Instructions.Any(static one => one.OpCode.Code == Code.Ldarg)) return null;
            value.Body.Instructions.Add(Instruction.Create(OpCodes.Ret));
            value.Body.MaxStackSize = constructor.Body.MaxStackSize;
            if (field.IsStatic) for (int i = start; i <= end; i++) all.RemoveAt(start);
            return value;
        }

        return null;
    }
}
