using Mono.Cecil;
using Mono.Cecil.Cil;
using Mono.Cecil.Rocks;

namespace Patcher;

/// <summary>A compiled build of the game, with the woven instructions removed.</summary>
internal sealed class Build : IDisposable
{
    public Build(string file)
    {
        Module = ModuleDefinition.ReadModule(file);
        MapName = Module.Types.FirstOrDefault(static type => type.Namespace == "Remendo" && type.Name.StartsWith(PatchHook.Map))?.FullName
            ?? throw new ArgumentException($"{file} was not woven, so it can't be patched.");
        foreach (var type in Module.GetTypes())
        {
            Types[type.FullName] = type;
            foreach (var method in type.Methods)
            {
                Methods[KeyOf(method)] = method;
                if (!method.HasBody) continue;
                if (PatchHook.Remove(method) is { } id) MapIds[method] = id;
                method.Body.SimplifyMacros();
            }
        }
    }

    public ModuleDefinition Module { get; }

    /// <summary>The name of the woven class that holds the addresses of the replacing methods.</summary>
    public string MapName { get; }

    public Dictionary<string, TypeDefinition> Types { get; } = [];

    public Dictionary<string, MethodDefinition> Methods { get; } = [];

    /// <summary>The methods that can be patched, with their numbers in the class <see cref="MapName"/>.</summary>
    public Dictionary<MethodDefinition, int> MapIds { get; } = [];

    /// <summary>Returns the version id of a library next to the game, which changes with its content; null when there is no such file.</summary>
    public Guid? IdOf(AssemblyNameReference library)
    {
        string file = Path.Combine(Path.GetDirectoryName(Module.FileName)!, $"{library.Name}.dll");
        if (!File.Exists(file)) return null;
        using var module = ModuleDefinition.ReadModule(file);
        return module.Mvid;
    }

    /// <summary>Returns a key that identifies a method across builds.</summary>
    public static string KeyOf(MethodReference method) => $"{(method.HasThis ? "" : "static ")}{method.FullName}`{method.GenericParameters.Count}";

    /// <summary>Whether a type, or one that contains it, is compiler-generated.</summary>
    public static bool IsGenerated(TypeDefinition type) => type.Name.Contains('<') || (type.DeclaringType is { } outer && IsGenerated(outer));

    /// <summary>Whether a method is the body of a closure or local function.</summary>
    public static bool IsGenerated(MethodDefinition method) => method.Name.StartsWith('<') && !method.IsVirtual;

    /// <summary>Sets the offset of each instruction to its index, so that jump targets can be compared.</summary>
    public static void Number(MethodBody body)
    {
        for (int i = 0; i < body.Instructions.Count; i++) body.Instructions[i].Offset = i;
    }

    /// <summary>Returns the type of a field without modifiers like "volatile".</summary>
    public static TypeReference WithoutModifier(TypeReference type) => type is RequiredModifierType modified ? modified.ElementType : type;

    /// <summary>Returns the definition of a type if it is in the same module as the reference to it, else null.</summary>
    public static TypeDefinition? Own(TypeReference type) => type.GetElementType() is TypeDefinition own ? own : null;

    public static MethodDefinition? Own(MethodReference method) => Own(method.DeclaringType) is null ? null : method.GetElementMethod().Resolve();

    public static FieldDefinition? Own(FieldReference field) => Own(field.DeclaringType) is null ? null : field.Resolve();

    public void Dispose() => Module.Dispose();
}
