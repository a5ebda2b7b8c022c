using Mono.Cecil;
using Mono.Cecil.Cil;

namespace Packer.Packing;

/// <summary>Reads out of compiled code which types it leads to.</summary>
internal static class MentionedTypes
{
    /// <summary>The types of the same assembly that a type needs, each by the outermost one that it stands in.</summary>
    public static IEnumerable<TypeDefinition> Of(TypeDefinition type) => In(type).SelectMany(Parts).OfType<TypeDefinition>().Select(Outermost).Distinct();

    /// <summary>The class that speaks for all that stands within it.</summary>
    public static TypeDefinition Outermost(TypeDefinition type) => type.DeclaringType is { } outer ? Outermost(outer) : type;

    private static IEnumerable<TypeReference?> In(TypeDefinition type) =>
    [
        type.BaseType,
        .. type.Interfaces.Select(static one => one.InterfaceType),
        .. type.Fields.Select(static field => field.FieldType),
        .. type.Methods.SelectMany(In),
    ];

    private static IEnumerable<TypeReference?> In(MethodDefinition method)
    {
        IEnumerable<TypeReference?> signature = [method.ReturnType, .. method.Parameters.Select(static parameter => parameter.ParameterType)];
        if (!method.HasBody) return signature;
        return [.. signature, .. method.Body.Variables.Select(static variable => variable.VariableType), .. method.Body.Instructions.SelectMany(In)];
    }

    private static IEnumerable<TypeReference?> In(Instruction instruction) => instruction.Operand switch
    {
        TypeReference type => [type],
        GenericInstanceMethod method => [method.DeclaringType, .. method.GenericArguments],
        MemberReference member => [member.DeclaringType],
        _ => [],
    };

    /// <summary>The types that a list, a reference or the like is made of.</summary>
    private static IEnumerable<TypeReference> Parts(TypeReference? type) => type switch
    {
        null => [],
        GenericInstanceType generic => [generic.ElementType, .. generic.GenericArguments.SelectMany(Parts)],
        TypeSpecification made => Parts(made.ElementType),
        _ => [type],
    };
}
