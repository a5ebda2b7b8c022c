using System.Reflection;
using System.Runtime.CompilerServices;
using System.Runtime.Loader;

namespace Remendo.Core;

/// <summary>Loads the methods of one patch as an assembly, which the runtime compiles like any other.</summary>
public sealed class VirtualMachine
{
    private const BindingFlags Any = BindingFlags.Static | BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static int count;

    private readonly Module module;
    private readonly AssemblyWriter writer;

    /// <summary>
    /// Loads the patch, compiles its methods and sets its static fields. Throws if a method refers to something that the game doesn't have.
    /// Only generic methods aren't checked.
    /// </summary>
    /// <param name="checkNew">Whether to throw when a field that the patch adds exists already.</param>
    internal VirtualMachine(Patch patch, AssemblyLoadContext context, bool checkNew)
    {
        writer = new AssemblyWriter(patch);
        foreach (var field in patch.Fields) Check(patch, field, checkNew);
        module = context.LoadFromStream(new MemoryStream(writer.Write($"Patch{Interlocked.Increment(ref count)}"))).ManifestModule;

        // Compiles all methods except generic ones now, so that a missing member is found here and not during play.
        foreach (var method in module.GetTypes().SelectMany(static type => type.GetMethods(Any).Concat<MethodBase>(type.GetConstructors(Any))))
            if (!method.ContainsGenericParameters && !method.DeclaringType!.ContainsGenericParameters && method.GetMethodBody() is not null)
                RuntimeHelpers.PrepareMethod(method.MethodHandle);

        foreach (var (field, first) in writer.NewFields) field.InitialValue = GetMethod(first);
        foreach (var field in patch.Fields.Where(static field => field is { Kind: FieldKind.NewStatic, MethodId: >= 0 }))
            module.ResolveField(AssemblyWriter.TokenOfStatic(field))!.SetValue(null, GetMethod(field.MethodId).Invoke(null, null));
    }

    /// <summary>Returns the loaded method for a body, given by its index in <see cref="Patch.Bodies"/>.</summary>
    public MethodInfo GetMethod(int id) => (MethodInfo)module.ResolveMethod(writer.TokenOfMethod(id))!;

    private void Check(Patch patch, ExternField field, bool checkNew)
    {
        if (writer.FindType(field.DeclaringType) is not { } type) return;
        bool isThere = type.GetField(field.Name, Any) is not null;
        if (field.Kind == FieldKind.Existing && !isThere) throw new InvalidDataException($"can not load field [{field.Name}]  of {patch.Types[field.DeclaringType]}");
        if (field.Kind != FieldKind.Existing && isThere && checkNew) throw new InvalidDataException($"{field.Name} is expected to be a new field , but it already exists ");
    }
}
