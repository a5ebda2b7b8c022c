using Mono.Cecil;
using Mono.Cecil.Cil;

namespace Packer.Packing;

/// <summary>Finds the types that compiled code refers to.</summary>
internal static class MentionedTypes
{
    /// <summary>Returns the types of the same assembly that a type directly depends on, each as its outermost class.</summary>
    public static IEnumerable<TypeDefinition> Of(TypeDefinition type) => In(type).SelectMany(Parts).OfType<TypeDefinition>().Select(Outermost).Distinct();

    /// <summary>Returns the outermost class that contains a type.</summary>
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

    /// <summary>Returns the plain types that a type is composed of, such as the element of an array and the arguments of a generic type.</summary>
    private static IEnumerable<TypeReference> Parts(TypeReference? type) => type switch
    {
        null => [],
        GenericInstanceType generic => [generic.ElementType, .. generic.GenericArguments.SelectMany(Parts)],
        TypeSpecification made => Parts(made.ElementType),
        _ => [type],
    };
}
