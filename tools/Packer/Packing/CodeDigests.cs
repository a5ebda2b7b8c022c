/*
 * Tells whether a class, or code that it depends on, has changed, by digesting a compiled
 * assembly. The constructor writes each outermost class with its nested types as text, digests
 * that, and notes the classes it mentions. Of follows these mentions from one class and digests
 * the digests of all it reaches.
 */
using System.Text;
using Mono.Cecil;

namespace Packer.Packing;

/// <summary>Computes digests of compiled classes and of the classes that they depend on. They tell whether a recipe has changed.</summary>
internal sealed class CodeDigests
{
    /// <summary>
    /// By full name of the outermost class. Needs can hold names without an entry, which Follow
    /// skips.
    /// </summary>
    private readonly Dictionary<string, (NamedDigest Code, string[] Needs)> classes;

    public CodeDigests(string assembly)
    {
        // Closed when the constructor ends, so ToDictionary and ToArray must have read everything
        // by then.
        using var module = ModuleDefinition.ReadModule(assembly);

        // Compiler-generated classes hold the constants of all classes. A class that uses one of those names it by its content.
        classes = module.GetTypes().GroupBy(MentionedTypes.Outermost).Where(static own => !own.Key.Name.StartsWith('<')).ToDictionary(
            static own => own.Key.FullName,
            static own => (NamedDigest.Of(own.Key.FullName, Describe(own)), own.SelectMany(MentionedTypes.Of).Select(static type => type.FullName).Distinct().ToArray()));
    }

    public NamedDigest Of(string name)
    {
        // Sorted, so that the digest doesn't depend on the order in which classes are reached.
        var found = new SortedSet<string>(StringComparer.Ordinal);
        Follow(name, found);
        return NamedDigest.Of(name, string.Join(' ', found.Select(one => classes[one].Code)));
    }

    private void Follow(string name, SortedSet<string> found)
    {
        // Stopping at names already found ends cycles, such as A needs B needs A.
        if (!classes.TryGetValue(name, out var known) || !found.Add(name)) return;
        foreach (string needed in known.Needs) Follow(needed, found);
    }

    private static string Describe(IEnumerable<TypeDefinition> types)
    {
        var text = new StringBuilder();
        foreach (var type in types)
        {
            text.AppendLine($"{type.Attributes} {type} : {type.BaseType} {string.Join(' ', type.Interfaces.Select(static one => one.InterfaceType))}");
            foreach (var field in type.Fields) text.AppendLine($"{field.Attributes} {field} = {field.Constant}");
            foreach (var method in type.Methods) Describe(method, text);
        }

        return text.ToString();
    }

    private static void Describe(MethodDefinition method, StringBuilder text)
    {
        text.AppendLine($"{method.Attributes} {method}");
        if (!method.HasBody) return;
        foreach (var variable in method.Body.Variables) text.AppendLine($"{variable.VariableType}");
        // The text contains offset, opcode and operand, so a changed constant or call changes the
        // digest.
        foreach (var instruction in method.Body.Instructions) text.AppendLine($"{instruction}");
        foreach (var handler in method.Body.ExceptionHandlers)
            text.AppendLine($"{handler.HandlerType} {handler.CatchType} {handler.TryStart} {handler.TryEnd} {handler.HandlerStart} {handler.HandlerEnd}");
    }
}
