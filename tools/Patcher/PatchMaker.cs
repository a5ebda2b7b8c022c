using Mono.Cecil;
using Remendo.Core;

namespace Patcher;

/// <summary>Creates a patch from the changed methods and everything new that they depend on.</summary>
public sealed partial class PatchMaker
{
    private readonly Changes changes;
    private readonly List<PatchedBody> bodies = [];
    private readonly List<PatchClass> classes = [];
    private readonly Dictionary<TypeDefinition, int> classNumbers = [];
    private readonly Dictionary<MethodDefinition, int> bodyNumbers = [];
    private readonly Dictionary<FieldDefinition, int> statics = [];
    private readonly List<int> staticTypes = [];
    private readonly Queue<Action> left = [];

    private PatchMaker(Changes changes)
    {
        this.changes = changes;
        classes.Add(new PatchClass(null));
    }

    /// <summary>
    /// Writes the patch that turns the released assembly into the changed one. Writes nothing if a change is refused, or if the released game
    /// rejects the patch.
    /// </summary>
    public static PatchReport Make(string released, string changed, Stream file)
    {
        using Build before = new(released), after = new(changed);
        var changes = new Changes(before, after);
        var patch = Make(before, changes);
        if (changes.Refused.Count == 0)
        {
            var written = new MemoryStream();
            patch.Write(written);
            written.Position = 0;
            if (ReleasedGame.FindError(released, written) is { } reason) changes.Refused.Add($"The released game rejects the patch: {reason}");
            else written.WriteTo(file);
        }

        return new PatchReport([.. changes.Methods.Select(static one => one.Method.FullName)], [.. changes.Refused.Distinct()], [.. changes.Notes]);
    }

    private static Patch Make(Build released, Changes changes)
    {
        var maker = new PatchMaker(changes);
        Fix[] fixes = [.. changes.Methods.Select(one => new Fix(one.MapId, maker.Move(one.Method)))];
        var classes = maker.Finish();
        return new Patch
        {
            IdMap = $"{released.MapName}, {released.Module.Assembly.Name.Name}",
            Types = maker.types.ToArray(),
            Bodies = [.. maker.bodies],
            Methods = maker.methods.ToArray(),
            Strings = maker.strings.ToArray(),
            Fields = maker.fields.ToArray(),
            StaticFieldTypes = [.. maker.staticTypes],
            Classes = classes,
            Fixes = fixes,
        };
    }

    /// <summary>Adds everything that the copied methods depend on to the patch, and returns the patch's classes.</summary>
    private AnonymousStoreyInfo[] Finish()
    {
        var described = new List<AnonymousStoreyInfo>();
        do
        {
            while (left.TryDequeue(out var work)) work();
            described.Clear();
            for (int i = 0; i < classes.Count; i++) described.Add(Describe(classes[i]));
        }
        while (left.Count > 0);
        return [.. described];
    }

    private void Refuse(string what) => changes.Refused.Add(what);

    // ---- Methods of existing classes -------------------------------------------------------------------------

    /// <summary>
    /// Copies a method of an existing class to the patch, and returns the index of its body. The copy is static, with the object as the first
    /// argument.
    /// </summary>
    private int Move(MethodDefinition method)
    {
        if (bodyNumbers.TryGetValue(method, out int known)) return known;
        if (method.IsConstructor && !changes.IsOld(method)) Refuse($"{method.FullName} is a new constructor of an existing class.");
        if (!method.HasBody) Refuse($"{method.FullName} is a new function of a native library.");
        var scope = ScopeOf(method);
        int body = AddBody(method, scope);
        string name = method.DeclaringType is null ? method.Name : $"{method.DeclaringType.Name}.{method.Name}";
        classes[0].Methods.Add(new StoreyMethod($"{name} {body}", (int)(MethodAttributes.Public | MethodAttributes.Static | MethodAttributes.HideBySig), 0,
            Generics([.. method.DeclaringType?.GenericParameters ?? [], .. method.GenericParameters], scope), SignatureOfMoved(method, scope), [], body, [], []));
        return body;
    }

    private Signature SignatureOfMoved(MethodDefinition method, Scope scope)
    {
        List<int> parameters = [.. method.Parameters.Select(parameter => TypeOf(parameter.ParameterType, scope))];
        if (method.HasThis)
        {
            var self = PatchHook.OwnType(method);
            parameters.Insert(0, TypeOf(method.DeclaringType.IsValueType ? new ByReferenceType(self) : self, scope));
        }

        return new Signature(false, scope.TypeParameters + method.GenericParameters.Count, TypeOf(method.ReturnType, scope), [.. parameters]);
    }

    private GenericType[] Generics(IEnumerable<GenericParameter> parameters, Scope scope) =>
        [.. parameters.Select(one => new GenericType((int)one.Attributes, [.. one.Constraints.Select(constraint => TypeOf(constraint.ConstraintType, scope))]))];

    private static Scope ScopeOf(MethodDefinition moved) => new(IsMoved: true, moved.DeclaringType?.GenericParameters.Count ?? 0);

    private bool IsMoved(MethodDefinition method) => changes.IsOld(method.DeclaringType) && !changes.IsOld(method);

    private int AddBody(MethodDefinition method, Scope scope)
    {
        int number = bodyNumbers[method] = bodies.Count;
        bodies.Add(default);
        left.Enqueue(() => bodies[number] = method.HasBody ? Translate(method, scope) : default);
        return number;
    }

    // ---- New classes -----------------------------------------------------------------------------------------

    private int ClassOf(TypeDefinition type)
    {
        if (classNumbers.TryGetValue(type, out int known)) return known;
        known = classNumbers[type] = classes.Count;
        if (type.IsExplicitLayout && type.HasFields) Refuse($"{type.FullName} is a new struct with an explicit layout.");
        classes.Add(new PatchClass(type));

        // Methods that may be called implicitly have to be included. The other members of compiler-generated classes are added when they are used.
        bool isWhole = !Build.IsGenerated(type) || type.Name.StartsWith("<>f__AnonymousType");
        left.Enqueue(() =>
        {
            foreach (var method in type.Methods.Where(method => isWhole || method.IsVirtual || method.Name == ".cctor" || !method.HasBody)) Use(method);
            foreach (var field in type.Fields.Where(field => type.IsValueType || isWhole)) classes[known].Fields.Add(field);
        });
        return known;
    }

    private void Use(FieldDefinition field) => classes[ClassOf(field.DeclaringType)].Fields.Add(field);

    private void Use(MethodDefinition method)
    {
        var type = classes[ClassOf(method.DeclaringType)];
        if (!type.Known.Add(method)) return;
        int body = method.HasBody ? AddBody(method, default) : -1;

        // An override of an internal method of the game is in another assembly now, so it has to be public.
        var attributes = method.Attributes;
        if (method is { IsVirtual: true, IsPrivate: false, IsFamily: false }) attributes = (attributes & ~MethodAttributes.MemberAccessMask) | MethodAttributes.Public;
        type.Methods.Add(new StoreyMethod(
            method.Name, (int)attributes, (int)method.ImplAttributes & 0x3, Generics(method.GenericParameters, default), SignatureOf(method),
            [.. method.Parameters.Select(one => new StoreyParameter(one.Name, (int)(one.Attributes & ~ParameterAttributes.HasFieldMarshal), ConstantOf(one), MarksOf(one, method)))],
            body, [.. method.Overrides.Select(slot => MethodOf(slot, default))], MarksOf(method, method)));
        type.Members.Add(method);
    }

    private AnonymousStoreyInfo Describe(PatchClass one)
    {
        const TypeAttributes open = TypeAttributes.Public | TypeAttributes.Abstract | TypeAttributes.Sealed | TypeAttributes.BeforeFieldInit;
        if (one.Type is not { } type) return new AnonymousStoreyInfo("", "Patched", (int)open, [], 0, 0, TypeOf(changes.ObjectType, default), [], [], [.. one.Methods], [], []);
        return new AnonymousStoreyInfo(
            // Nested classes become top-level ones, with the name of the outer class as namespace.
            type.DeclaringType?.FullName.Replace('/', '.') ?? type.Namespace, type.Name, (int)((type.Attributes & ~TypeAttributes.VisibilityMask) | TypeAttributes.Public),
            Generics(type.GenericParameters, default), Math.Max((short)0, type.PackingSize), Math.Max(0, type.ClassSize),
            type.BaseType is null ? -1 : TypeOf(type.BaseType, default), [.. type.Interfaces.Select(known => TypeOf(known.InterfaceType, default))],
            // Other constants are inlined by the compiler.
            [.. one.Fields.Where(field => type.IsEnum || !field.IsLiteral).Select(field => new StoreyField(
                field.Name, (int)field.Attributes, TypeOf(field.FieldType, default), field.InitialValue, ConstantOf(field), MarksOf(field, field)))],
            [.. one.Methods],
            [.. type.Properties.Where(property => one.Members.Contains(property.GetMethod ?? property.SetMethod)).Select(property => new StoreyProperty(
                property.Name, (int)property.Attributes,
                new Signature(property.HasThis, 0, TypeOf(property.PropertyType, default), [.. property.Parameters.Select(index => TypeOf(index.ParameterType, default))]),
                one.Members.IndexOf(property.GetMethod), one.Members.IndexOf(property.SetMethod), MarksOf(property, property)))],
            MarksOf(type, type));
    }

    private static Constant ConstantOf(IConstantProvider owner) => owner.HasConstant ? Constant.Of(owner.Constant) : default;

    private Mark[] MarksOf(ICustomAttributeProvider owner, IMemberDefinition member)
    {
        // Only debuggers and stack traces use the attribute that names a state machine.
        CustomAttribute[] marks = [.. owner.CustomAttributes.Where(static mark => !mark.AttributeType.Name.EndsWith("StateMachineAttribute"))];
        foreach (var mark in marks)
            if (TypesGivenTo(mark).Any(static type => Build.Own(type) is not null)) Refuse($"{member.FullName} has the attribute {mark.AttributeType.Name}, which names a type of the game.");
        return [.. marks.Select(mark => new Mark(MethodOf(mark.Constructor, default), mark.GetBlob()))];
    }

    private static IEnumerable<TypeReference> TypesGivenTo(CustomAttribute mark)
    {
        return mark.ConstructorArguments.Concat(mark.Properties.Concat(mark.Fields).Select(static named => named.Argument)).SelectMany(In);

        static IEnumerable<TypeReference> In(CustomAttributeArgument given) => given.Value switch
        {
            TypeReference type => [type],
            CustomAttributeArgument inner => In(inner),
            CustomAttributeArgument[] all => all.SelectMany(In),
            _ => [],
        };
    }

    /// <summary>A class of the patch. The first one has no type: it holds the methods for existing classes.</summary>
    private sealed record PatchClass(TypeDefinition? Type)
    {
        public HashSet<MethodDefinition> Known { get; } = [];

        public List<StoreyMethod> Methods { get; } = [];

        /// <summary>The original definitions of the <see cref="Methods"/>, by the same index. Empty if <see cref="Type"/> is null.</summary>
        public List<MethodDefinition> Members { get; } = [];

        public HashSet<FieldDefinition> Fields { get; } = [];
    }
}

/// <summary>The result of making a patch.</summary>
/// <param name="Methods">The methods that the patch replaces.</param>
/// <param name="Refused">The reasons why no patch was written, such as changes that a patch can't make. Empty on success.</param>
/// <param name="Notes">Differences that remain between the patched game and the changed build.</param>
public sealed record PatchReport(string[] Methods, string[] Refused, string[] Notes);
