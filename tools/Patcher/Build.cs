using Mono.Cecil;
using Mono.Cecil.Cil;
using Mono.Cecil.Rocks;

namespace Patcher;

/// <summary>A compiled build of the game, as it was before weaving.</summary>
internal sealed class Build : IDisposable
{
    public Build(string file)
    {
        Module = ModuleDefinition.ReadModule(file);
        MapName = Module.Types.FirstOrDefault(static type => type.Namespace == "Remendo" && type.Name.StartsWith(Seam.Map))?.FullName
            ?? throw new ArgumentException($"{file} was not woven, so it can't be patched.");
        foreach (var type in Module.GetTypes())
        {
            Types[type.FullName] = type;
            foreach (var method in type.Methods)
            {
                Methods[KeyOf(method)] = method;
                if (!method.HasBody) continue;
                if (Seam.TakeOff(method) is { } id) MapIds[method] = id;
                method.Body.SimplifyMacros();
            }
        }
    }

    public ModuleDefinition Module { get; }

    /// <summary>The woven class with the addresses of patched methods.</summary>
    public string MapName { get; }

    public Dictionary<string, TypeDefinition> Types { get; } = [];

    public Dictionary<string, MethodDefinition> Methods { get; } = [];

    /// <summary>The methods that can be patched, with their numbers in the map.</summary>
    public Dictionary<MethodDefinition, int> MapIds { get; } = [];

    /// <summary>Another one for each content of a library that lies beside the game; null if it doesn't.</summary>
    public Guid? IdOf(AssemblyNameReference library)
    {
        string file = Path.Combine(Path.GetDirectoryName(Module.FileName)!, $"{library.Name}.dll");
        if (!File.Exists(file)) return null;
        using var module = ModuleDefinition.ReadModule(file);
        return module.Mvid;
    }

    /// <summary>Equal for one method in two builds.</summary>
    public static string KeyOf(MethodReference method) => $"{(method.HasThis ? "" : "static ")}{method.FullName}`{method.GenericParameters.Count}";

    /// <summary>Whether the compiler made it, for some method or as a whole.</summary>
    public static bool IsGenerated(TypeDefinition type) => type.Name.Contains('<') || (type.DeclaringType is { } outer && IsGenerated(outer));

    /// <summary>The body of a closure or of a local function.</summary>
    public static bool IsGenerated(MethodDefinition method) => method.Name.StartsWith('<') && !method.IsVirtual;

    /// <summary>Numbers all instructions, so that jumps can be told. To be called before a body is read.</summary>
    public static void Number(MethodBody body)
    {
        for (int i = 0; i < body.Instructions.Count; i++) body.Instructions[i].Offset = i;
    }

    /// <summary>The type of a field, without a word like "volatile".</summary>
    public static TypeReference Plain(TypeReference type) => type is RequiredModifierType modified ? modified.ElementType : type;

    /// <summary>What the module itself defines of a reference, or null.</summary>
    public static TypeDefinition? Own(TypeReference type) => type.GetElementType() is TypeDefinition own ? own : null;

    public static MethodDefinition? Own(MethodReference method) => Own(method.DeclaringType) is null ? null : method.GetElementMethod().Resolve();

    public static FieldDefinition? Own(FieldReference field) => Own(field.DeclaringType) is null ? null : field.Resolve();

    public void Dispose() => Module.Dispose();
}
