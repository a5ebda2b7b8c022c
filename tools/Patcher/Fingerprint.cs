using System.Text;
using System.Text.RegularExpressions;
using Mono.Cecil;
using Mono.Cecil.Cil;

namespace Patcher;

/// <summary>The instructions of a method and its compiler-generated helpers, as text. Equal for two builds from equal sources.</summary>
internal sealed partial class Fingerprint
{
    private readonly StringBuilder text = new();
    private readonly Queue<IMemberDefinition> helpers = [];
    private readonly HashSet<IMemberDefinition> known = [];
    private readonly Dictionary<object, int> numbers = [];

    private Fingerprint(MethodDefinition method)
    {
        Write(method);
        while (helpers.TryDequeue(out var helper))
        {
            if (helper is MethodDefinition one) Write(one);
            if (helper is not TypeDefinition type) continue;
            foreach (var field in type.Fields) text.Append(NameOf(field)).Append('\n');
            foreach (var member in type.Methods) Write(member);
        }
    }

    public static string Of(MethodDefinition method) => new Fingerprint(method).text.ToString();

    /// <summary>
    /// Returns the name of a member. Replaces the compiler's numbers of helpers by their order of use in the method, since they depend on the
    /// rest of the class.
    /// </summary>
    private string NameOf(MemberReference member) => member.FullName is var name && name.Contains('<') ? OrdinalOfHelper().Replace(name, ordinal => $"{NumberOf(ordinal.Value)}") : name;

    private int NumberOf(object one)
    {
        if (!numbers.TryGetValue(one, out int number)) numbers[one] = number = numbers.Count;
        return number;
    }

    /// <summary>
    /// Matches the numbers in compiler-generated names: "&lt;Boot&gt;d__12", "&lt;Boot&gt;b__12_0",
    /// "&lt;&gt;c__DisplayClass12_0", "&lt;Boot&gt;g__Wait|12_0".
    /// </summary>
    [GeneratedRegex(@"(?<=>[bcd9]__)\d+(_\d+)?|(?<=DisplayClass)\d+(_\d+)?|(?<=\|)\d+_\d+|(?<=<)\d+(?=>)")]
    private static partial Regex OrdinalOfHelper();

    private void Write(MethodDefinition method)
    {
        text.Append(NameOf(method)).Append('\n');
        if (!method.HasBody) return;
        Build.Number(method.Body);
        foreach (var handler in method.Body.ExceptionHandlers)
            text.Append($"{handler.HandlerType} {handler.CatchType} {handler.TryStart.Offset} {handler.TryEnd.Offset} {handler.HandlerStart.Offset} {handler.HandlerEnd?.Offset}\n");
        foreach (var instruction in method.Body.Instructions)
        {
            text.Append(instruction.OpCode.Name).Append(' ');
            switch (instruction.Operand)
            {
                case Instruction target: text.Append(target.Offset); break;
                case Instruction[] targets: text.AppendJoin(' ', targets.Select(static target => target.Offset)); break;
                case VariableDefinition local: text.Append(NumberOf(local)).Append(' ').Append(NameOf(local.VariableType)); break;
                case ParameterDefinition parameter: text.Append(parameter.Index); break;
                case MemberReference member:
                    text.Append(NameOf(member));
                    AddHelpers(member);
                    break;
                default: text.Append(instruction.Operand); break;
            }

            text.Append('\n');
        }
    }

    /// <summary>
    /// Adds the compiler-generated helpers that an operand refers to: their whole class, or only the used method if other methods share the
    /// class.
    /// </summary>
    private void AddHelpers(MemberReference member)
    {
        foreach (var type in TypesIn(member).Select(Build.Own).OfType<TypeDefinition>().Where(static type => Build.IsGenerated(type) && !IsShared(type)))
            if (known.Add(type)) helpers.Enqueue(type);
        if (member is MethodReference method && Build.Own(method) is { } own && (Build.IsGenerated(own) || IsShared(own.DeclaringType)) && known.Add(own)) helpers.Enqueue(own);
    }

    private static bool IsShared(TypeDefinition type) => type.Name is "<>c" or "<>O" || type.FullName.StartsWith("<PrivateImplementationDetails>");

    private static IEnumerable<TypeReference> TypesIn(MemberReference member) => member switch
    {
        GenericInstanceMethod method => [.. TypesIn(method.DeclaringType), .. method.GenericArguments.SelectMany(TypesIn)],
        GenericInstanceType type => [type, .. type.GenericArguments.SelectMany(TypesIn)],
        TypeSpecification type => TypesIn(type.ElementType),
        TypeReference type => [type],
        _ => TypesIn(member.DeclaringType),
    };
}
