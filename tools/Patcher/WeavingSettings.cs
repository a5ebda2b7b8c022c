using System.Text.Json;
using Mono.Cecil;

namespace Patcher;

/// <summary>Determines which methods are woven. Read from "RemendoSettings.asset" in the game's source files.</summary>
public sealed class WeavingSettings
{
    private const string GeneratedMark = "System.Runtime.CompilerServices.CompilerGeneratedAttribute";

    private static readonly JsonSerializerOptions asWritten = new() { IncludeFields = true, ReadCommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };

    public string[]? injectAssemblys;
    public string[] dontInjectNamespaces = [];
    public string[] dontInjectTypes = [];
    public string[] dontInjectMethods = [];
    public string[] dontInjectAttributes = [];

    public static WeavingSettings Read(string file) => JsonSerializer.Deserialize<WeavingSettings>(File.ReadAllText(file), asWritten)!;

    /// <summary>
    /// Whether methods of a type may be woven. False for compiler-generated types: their methods are patched together with the method that uses
    /// them.
    /// </summary>
    public bool Covers(TypeDefinition type) =>
        !Build.IsGenerated(type) && !dontInjectNamespaces.Contains(type.Namespace) && !dontInjectTypes.Contains(type.FullName) && !HasMark(type)
        && (type.DeclaringType is null || Covers(type.DeclaringType));

    public bool Covers(MethodDefinition method) =>
        method.HasBody && method is { Name: not ".cctor", AggressiveInlining: false } && !Build.IsGenerated(method) && !HasMark(method)
        && method.CustomAttributes.All(static mark => mark.AttributeType.FullName != GeneratedMark)
        && !dontInjectMethods.Contains($"{method.DeclaringType.FullName}.{method.Name}");

    private bool HasMark(IMemberDefinition member) => member.CustomAttributes.Any(mark => dontInjectAttributes.Contains(mark.AttributeType.FullName));
}
