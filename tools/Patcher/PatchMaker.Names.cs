using Mono.Cecil;
using Remendo.Core;

namespace Patcher;

// Collects the types, methods, fields and strings that the methods of a patch refer to, each of them once.
public sealed partial class PatchMaker
{
    private readonly Numbered<string> types = new();
    private readonly Numbered<string> strings = new();
    private readonly Numbered<ExternMethod> methods = new();
    private readonly Numbered<ExternField> fields = new();

    private int TypeOf(TypeReference type, Scope scope) => types.Of(type switch
    {
        GenericParameter { Type: GenericParameterType.Method } parameter => $"!!{scope.TypeParameters + parameter.Position}",
        GenericParameter parameter => $"{(scope.IsMoved ? "!!" : "!")}{parameter.Position}",
        ArrayType { IsVector: false } array => $"[{TypeOf(array.ElementType, scope)},{array.Rank}",
        ArrayType array => $"[{TypeOf(array.ElementType, scope)}",
        ByReferenceType reference => $"&{TypeOf(reference.ElementType, scope)}",
        PointerType pointer => $"*{TypeOf(pointer.ElementType, scope)}",
        PinnedType pinned => $"={TypeOf(pinned.ElementType, scope)}",
        RequiredModifierType modified => $"^{TypeOf(modified.ModifierType, scope)},{TypeOf(modified.ElementType, scope)}",
        OptionalModifierType modified => $"~{TypeOf(modified.ModifierType, scope)},{TypeOf(modified.ElementType, scope)}",
        GenericInstanceType generic => $"@{string.Join(',', generic.GenericArguments.Prepend(generic.ElementType).Select(one => TypeOf(one, scope)))}",
        FunctionPointerType => RefusePointer(),
        TypeDefinition own when !changes.IsOld(own) => $"#{ClassOf(own)}",
        _ => $"{type.FullName.Replace('/', '+')}, {(type.Scope as AssemblyNameReference ?? type.Module.Assembly.Name).Name}",
    });

    private string RefusePointer()
    {
        Refuse("A changed method uses function pointers.");
        return "!0";
    }

    private Signature SignatureOf(MethodReference method) => new(
        method.HasThis, method.GenericParameters.Count, TypeOf(method.ReturnType, default), [.. method.Parameters.Select(parameter => TypeOf(parameter.ParameterType, default))]);

    private int MethodOf(MethodReference method, Scope scope)
    {
        var typeArguments = (method.DeclaringType as GenericInstanceType)?.GenericArguments.Select(one => TypeOf(one, scope)) ?? [];
        var arguments = (method as GenericInstanceMethod)?.GenericArguments.Select(one => TypeOf(one, scope)) ?? [];
        var own = Build.Own(method);
        if (own is not null && IsMoved(own))
        {
            int body = Move(own);
            return methods.Of(new ExternMethod(types.Of("#0"), classes[0].Methods.Find(one => one.Body == body).Name, SignatureOfMoved(own, ScopeOf(own)), [.. typeArguments, .. arguments]));
        }

        if (own is not null && !changes.IsOld(own.DeclaringType)) Use(own);
        return methods.Of(new ExternMethod(TypeOf(method.DeclaringType, scope), method.Name, SignatureOf(method.GetElementMethod()), [.. arguments]));
    }

    private int FieldOf(FieldReference field, Scope scope)
    {
        int declaringType = TypeOf(field.DeclaringType, scope);
        var own = Build.Own(field);
        bool isInNewClass = own is not null && !changes.IsOld(own.DeclaringType);
        if (isInNewClass) Use(own!);
        if (own is null || isInNewClass || changes.IsOld(own)) return fields.Of(new ExternField(declaringType, field.Name, FieldKind.Existing, TypeOf(field.FieldType, default), -1));

        // New fields are stored outside of their objects, where "volatile" has no meaning.
        var type = Build.WithoutModifier(own.FieldType);
        int first = changes.InitialValues.TryGetValue(own, out var value) ? Move(value) : -1;
        if (!own.IsStatic) return fields.Of(new ExternField(declaringType, field.Name, FieldKind.New, TypeOf(type, default), first));
        if (!statics.TryGetValue(own, out int place))
        {
            statics[own] = place = staticTypes.Count;
            staticTypes.Add(TypeOf(type, default));
        }

        return fields.Of(new ExternField(declaringType, field.Name, FieldKind.NewStatic, place, first));
    }

    /// <summary>
    /// How the type parameters of a method are numbered. A method that is moved out of its class to the patch also gets the type parameters of that
    /// class, before its own.
    /// </summary>
    /// <param name="TypeParameters">The number of type parameters of the class; 0 for a method that isn't moved.</param>
    private readonly record struct Scope(bool IsMoved, int TypeParameters);

    /// <summary>A list of distinct entries that are referred to by index.</summary>
    private sealed class Numbered<T> where T : notnull
    {
        private readonly Dictionary<string, int> numbers = [];
        private readonly List<T> all = [];

        public int Of(T entry)
        {
            // Records that contain arrays have no value equality, so their text is compared.
            string key = System.Text.Json.JsonSerializer.Serialize(entry);
            if (numbers.TryGetValue(key, out int known)) return known;
            all.Add(entry);
            return numbers[key] = all.Count - 1;
        }

        public T[] ToArray() => [.. all];
    }
}
