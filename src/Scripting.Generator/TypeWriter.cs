/*
 * Builds the C# source of a static class that binds one type to Lua. The static Write creates a
 * writer for the type, which goes through the members and fills two buffers: functions gets the
 * code that runs on a call, list the statements that register it in Bind. Conversion supplies the
 * expressions that read arguments and write results, and gives null for a type it can't convert; a
 * member that depends on one is left out without a message. Delegates and collections that members
 * use are registered as well, through Mention, which records them so that each is written once.
 */
using System.Collections.Generic;
using System.Linq;
using System.Text;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;

namespace Scripting.Generator;

/// <summary>Generates the binding of one type: functions for its exposed members, and their registration.</summary>
internal sealed class TypeWriter
{
    /// <summary>The alias of the bound type in the generated file.</summary>
    private const string Owner = "Owner";

    /// <summary>
    /// Maps C# operator methods to Lua metamethods, and also decides which operators are bound,
    /// since CanCall refuses those without an entry. A new binary operator needs a branch in Sign
    /// too. Greater-than needs no entry because Lua evaluates a &gt; b as b &lt; a.
    /// </summary>
    private static readonly Dictionary<string, string> operators = new()
    {
        ["op_Addition"] = "__add",
        ["op_Subtraction"] = "__sub",
        ["op_Multiply"] = "__mul",
        ["op_Division"] = "__div",
        ["op_Modulus"] = "__mod",
        ["op_UnaryNegation"] = "__unm",
        ["op_LessThan"] = "__lt",
        ["op_LessThanOrEqual"] = "__le",
    };

    private readonly INamedTypeSymbol type;
    private readonly StringBuilder list = new();
    private readonly StringBuilder functions = new();
    /// <summary>
    /// Holds the registrations and delegate names written so far. It prevents duplicates, ends the
    /// recursion for types that refer to themselves, and its count numbers the callback functions.
    /// </summary>
    private readonly HashSet<string> mentioned = [];

    private TypeWriter(INamedTypeSymbol type) => this.type = type;

    /// <summary>Returns the name of a type in scripts: with dots between namespaces, outer types and the type.</summary>
    public static string PathOf(INamedTypeSymbol type) => type.ToDisplayString(SymbolDisplayFormat.CSharpErrorMessageFormat);

    /// <summary>
    /// Replaces the dots to get a valid class name: System.Numerics.Vector3 becomes
    /// System_Numerics_Vector3.
    /// </summary>
    public static string IdOf(INamedTypeSymbol type) => PathOf(type).Replace('.', '_');

    public static string Write(INamedTypeSymbol type) => new TypeWriter(type).Write();

    private string Write()
    {
        if (type.TypeKind == TypeKind.Enum) WriteConstants();
        else WriteMembers();

        // Both buffers must be complete before this point. Their entries bring their own
        // indentation and line break, which is why the closing braces follow the placeholders on
        // the same line.
        return $$"""
                internal static class {{IdOf(type)}}
                {
                    public static void Bind(TypeBinder type)
                    {
                        type.Is(typeof({{Owner}}));
            {{list}}        }
            {{functions}}    }

            """;
    }

    private void WriteConstants()
    {
        // Takes the values straight from the type and not from Exposure.MembersOf, so they need no
        // mark of their own. The cast to long gives one kind of constant for every underlying
        // type.
        foreach (var value in type.GetMembers().OfType<IFieldSymbol>().Where(field => field.HasConstantValue))
            List($"Constant(\"{value.Name}\", (long){Owner}.{NameIn(value)})");
    }

    private void WriteMembers()
    {
        var members = Exposure.MembersOf(type).ToList();
        foreach (var constant in members.OfType<IFieldSymbol>().Where(field => field.IsConst))
            List($"Constant(\"{constant.Name}\", {Owner}.{NameIn(constant)})");

        foreach (var field in members.OfType<IFieldSymbol>().Where(field => !field.IsConst))
            WriteValue(field, field.Type, canRead: true, canWrite: !field.IsReadOnly);

        // An init-only setter counts as closed, as the generated code can't assign it after
        // construction. IsOpen is false for a missing accessor, so SetMethod isn't null where it
        // is used.
        foreach (var property in members.OfType<IPropertySymbol>().Where(property => !property.IsIndexer))
            WriteValue(property, property.Type, IsOpen(property.GetMethod), IsOpen(property.SetMethod) && !property.SetMethod!.IsInitOnly);

        // Outside its type, C# allows an event to be subscribed to and unsubscribed from but not
        // read, so it gets no getter or setter.
        foreach (var action in members.OfType<IEventSymbol>()) WriteSubscription(action, action.Type);

        // Grouping by IsStatic as well keeps a group's own methods on the same first stack place,
        // which WriteGroup and Choices take from the first overload.
        foreach (var group in members.OfType<IMethodSymbol>().Where(CanCall).GroupBy(method => (method.Name, method.IsStatic)))
            WriteGroup([.. group, .. InheritedOverloads(group.ToList())]);
    }

    /// <summary>Returns further overloads of a method from base classes. In scripts, the type's own overloads would otherwise hide them.</summary>
    private IEnumerable<IMethodSymbol> InheritedOverloads(List<IMethodSymbol> own)
    {
        // Starts with the type's own signatures and grows with each method returned, so for equal
        // parameter types the class nearest to the type wins. Methods of generic bases may be in
        // it from the start and are not returned twice.
        var taken = new HashSet<string>(own.Select(Signature));
        // Constructors and operators get no overloads from base classes, and neither does any
        // method of a struct.
        if (type.IsValueType || own[0].MethodKind != MethodKind.Ordinary) yield break;
        for (var ancestor = type.BaseType; ancestor is not null; ancestor = ancestor.BaseType)
            foreach (var method in ancestor.GetMembers(own[0].Name).OfType<IMethodSymbol>())
                if (Exposure.IsExposed(method) && CanCall(method) && taken.Add(Signature(method))) yield return method;

        static string Signature(IMethodSymbol method) => string.Join(",", method.Parameters.Select(parameter => Conversion.NameOf(parameter.Type)));
    }

    private static bool IsOpen(IMethodSymbol? accessor) => accessor?.DeclaredAccessibility == Accessibility.Public;

    // ---- Fields and properties -------------------------------------------------------------------------------

    private void WriteValue(ISymbol member, ITypeSymbol valueType, bool canRead, bool canWrite)
    {
        // Serves as the getter's expression and as the left side of the setter's assignment, so
        // whatever Target returns must be assignable through. For a struct this means a reference
        // to the stored value, not a copy.
        string value = $"{Target(member.IsStatic)}.{NameIn(member)}";
        string? get = canRead ? Conversion.Write(valueType, value) : null;
        // The new value is at place 3 for static members too, unlike the arguments of a method:
        // Lua passes object, key and value to __newindex.
        string? set = canWrite ? Conversion.ReadValue(member, valueType, 3) : null;
        if (get is null && set is null) return;

        if (get is not null) Function($"get_{member.Name}", $" => {get};");
        if (set is not null) Function($"set_{member.Name}", $" {{ {value} = {set}; return 0; }}");
        List($"{(member.IsStatic ? "ClassProperty" : "Property")}(\"{member.Name}\", {Address("get", get)}, {Address("set", set)})");
        Mention(valueType);
        // A delegate that can be set also gets add_ and remove_ methods, so a script can attach a
        // callback without replacing the others.
        if (valueType.TypeKind == TypeKind.Delegate && set is not null) WriteSubscription(member, valueType);

        string Address(string accessor, string? code) => code is null ? "null" : $"&{accessor}_{member.Name}";
    }

    /// <summary>Writes methods that subscribe a callback to a delegate or event, and unsubscribe it.</summary>
    private void WriteSubscription(ISymbol member, ITypeSymbol callback)
    {
        // The callback is an ordinary method argument here, so its place is 1 for a static member
        // and 2 for an instance one.
        if (Conversion.Read(callback, FirstPlace(member)) is not { } read) return;
        Mention(callback);
        foreach (var (name, sign) in new[] { ($"add_{member.Name}", "+="), ($"remove_{member.Name}", "-=") })
        {
            Function(name, $" {{ {Target(member.IsStatic)}.{NameIn(member)} {sign} {read}; return 0; }}");
            List($"{(member.IsStatic ? "ClassMethod" : "Method")}(\"{name}\", &{name})");
        }
    }

    /// <summary>
    /// Gives the expression before the dot: the type's alias for static members, otherwise a call
    /// that fetches the object. Structs, engine objects and other classes use different calls, so a
    /// change to one kind leaves the others alone.
    /// </summary>
    private string Target(bool isStatic) =>
        isStatic ? Owner
        : type.IsValueType ? $"call.StructSelf<{Owner}>()"
        : Conversion.IsEngineObject(type) ? $"call.LivingSelf<{Owner}>()" : $"call.Self<{Owner}>()";

    // ---- Methods, constructors, operators --------------------------------------------------------------------

    private static bool CanCall(IMethodSymbol method) =>
        !method.IsGenericMethod
        && method.MethodKind is MethodKind.Ordinary or MethodKind.Constructor or MethodKind.UserDefinedOperator
        && (method.MethodKind != MethodKind.UserDefinedOperator || operators.ContainsKey(method.Name))
        && (method.ReturnsVoid || Conversion.Write(method.ReturnType, "") is not null)
        && method.Parameters.All(parameter => Argument(parameter, 1) is not null);

    /// <summary>
    /// A single overload becomes call_Name directly. Several become call_Name_0, call_Name_1 and so
    /// on, with call_Name as the dispatcher that is registered in their place.
    /// </summary>
    private void WriteGroup(List<IMethodSymbol> overloads)
    {
        var first = overloads[0];
        string name = first.MethodKind == MethodKind.Constructor ? "new" : first.Name;
        if (overloads.Count == 1)
        {
            WriteCall($"call_{name}", first);
        }
        else
        {
            for (int i = 0; i < overloads.Count; i++) WriteCall($"call_{name}_{i}", overloads[i]);
            // Joins the branches into one expression of the form test ? call_Name_1(call) : test ?
            // call_Name_0(call) : throw. The numbers are indices in the unsorted list, so they
            // stay valid although Choices sorts the branches.
            Function($"call_{name}", " => " + string.Join("\n            : ", Choices(name, overloads)) + ";");
        }

        // Keeps the bits that all overloads share, because the mask is registered for the group:
        // 20 and 4 give 4. An argument that one overload lets be null is thus not listed as
        // needed.
        uint needed = overloads.Select(NeededArguments).Aggregate((one, other) => one & other);
        string last = needed == 0 ? "" : $", {needed}";
        List(first.MethodKind switch
        {
            MethodKind.Constructor => $"Constructor(&call_new{last})",
            MethodKind.UserDefinedOperator => $"Operator(\"{operators[name]}\", &call_{name})",
            _ => $"{(first.IsStatic ? "ClassMethod" : "Method")}(\"{name}\", &call_{name}{last})",
        });
    }

    /// <summary>Returns which arguments are declared as objects that aren't null, as a bit mask of their indices on the Lua stack.</summary>
    private static uint NeededArguments(IMethodSymbol method)
    {
        uint needed = 0;
        int place = FirstPlace(method);
        foreach (var parameter in method.Parameters.Where(parameter => parameter.RefKind != RefKind.Out && !parameter.IsParams))
        {
            // For an instance method with a non-null string, an int and a non-null object, the
            // places are 2, 3 and 4. Bits 2 and 4 are set, which gives 4 + 16 = 20. Places from 32
            // on don't fit the mask and are skipped.
            if (parameter is { IsOptional: false, Type: { IsReferenceType: true, NullableAnnotation: NullableAnnotation.NotAnnotated } } && place < 32) needed |= 1u << place;
            place++;
        }

        return needed;
    }

    /// <summary>Returns the branches of the conditional expression that chooses an overload, the most specific parameter types first.</summary>
    private static IEnumerable<string> Choices(string name, List<IMethodSymbol> overloads) => overloads
        .OrderBy(method => method.Parameters.Sum(parameter => Breadth(parameter.Type)))
        .Select(method => $"{Condition(method)} ? call_{name}_{overloads.IndexOf(method)}(call)")
        .Append($"throw call.NoOverload({FirstPlace(overloads[0])})");

    /// <summary>
    /// Tests the number of arguments first, then their types. An instance method (string a, int b =
    /// 0) starts at place 2, so least ends as 2 and most as 3, and b passes if it is missing or
    /// fits.
    /// </summary>
    private static string Condition(IMethodSymbol method)
    {
        int place = FirstPlace(method);
        int least = place - 1;
        var tests = new List<string>();
        foreach (var parameter in method.Parameters.Where(parameter => parameter.RefKind != RefKind.Out && !parameter.IsParams))
        {
            string test = Conversion.Test(parameter.Type, place);
            if (!parameter.IsOptional) least = place;
            else test = $"(call.IsMissing({place}) || {test})";
            // An object parameter takes any value, so the count is its sole condition.
            if (parameter.Type.SpecialType != SpecialType.System_Object) tests.Add(test);
            place++;
        }

        // A params array takes any number of further arguments, so there is no upper limit.
        // Otherwise place has moved one past the last argument.
        string most = method.Parameters.Any(parameter => parameter.IsParams) ? "int.MaxValue" : $"{place - 1}";
        return string.Join(" && ", tests.Prepend($"call.Has({least}, {most})"));
    }

    /// <summary>
    /// Ranks a parameter type for Choices, where the lowest sum is tried first. Integers, enums and
    /// structs give 1, float and double 2. A class gives 100 less its number of base classes, so
    /// string is 99 and a derived class comes before its base; an interface is 100 and object 1000.
    /// </summary>
    private static int Breadth(ITypeSymbol type)
    {
        if (type.SpecialType == SpecialType.System_Object) return 1000;
        if (type.IsValueType) return type.SpecialType is SpecialType.System_Single or SpecialType.System_Double ? 2 : 1;
        int ancestors = 0;
        for (var ancestor = type.BaseType; ancestor is not null; ancestor = ancestor.BaseType) ancestors++;
        return 100 - ancestors;
    }

    /// <summary>
    /// An instance member has its object at place 1. Constructors aren't static either, so their
    /// arguments also start at 2, while operators are static and start at 1.
    /// </summary>
    private static int FirstPlace(ISymbol member) => member.IsStatic ? 1 : 2;

    /// <summary>
    /// Collects the call in parts: before declares locals, arguments goes into the call, after
    /// writes changed collections back, and results holds the expressions to return. CanCall must
    /// have accepted the method, as the conversions are taken to be non-null.
    /// </summary>
    private void WriteCall(string function, IMethodSymbol method)
    {
        int place = FirstPlace(method);
        var arguments = new List<string>();
        var before = new StringBuilder();
        var results = new List<string>();
        var after = new StringBuilder();
        foreach (var parameter in method.Parameters)
        {
            Mention(parameter.Type);
            if (parameter.RefKind is RefKind.Out or RefKind.Ref)
            {
                // Named after the position among the arguments, not the stack place, since an out
                // parameter takes no place on the stack.
                string local = $"a{arguments.Count}";
                if (parameter.RefKind == RefKind.Ref)
                {
                    // Must stand before the next line, which moves place on to the following
                    // argument.
                    if (IsChangeable(parameter)) after.Append($" call.Update({place}, {local});");
                    before.Append($"var {local} = {Argument(parameter, place++)}; ");
                }

                arguments.Add(parameter.RefKind == RefKind.Ref ? $"ref {local}" : $"out var {local}");
                results.Add(Conversion.Write(parameter.Type, local)!);
            }
            else if (IsChangeable(parameter))
            {
                before.Append($"var a{arguments.Count} = {Argument(parameter, place)}; ");
                after.Append($" call.Update({place}, a{arguments.Count});");
                // If the method returns the very collection it was given, the script gets its own
                // table back and not a new one. The name result is declared whenever this text is
                // written, because a local in before rules out the short form below.
                if (SymbolEqualityComparer.Default.Equals(parameter.Type, method.ReturnType))
                    after.Append($" if (ReferenceEquals(result, a{arguments.Count})) return call.ReturnArgument({place});");
                arguments.Add($"a{arguments.Count}");
                place++;
            }
            else
            {
                arguments.Add(Argument(parameter, place++)!);
            }
        }

        string code = Invocation(method, arguments);
        var resultType = method.MethodKind == MethodKind.Constructor ? type : method.ReturnsVoid ? null : method.ReturnType;
        if (resultType is not null) Mention(resultType);
        // Without locals or extra results, one expression is enough. A method without a return
        // value takes the long form, which returns 0.
        if (results.Count == 0 && before.Length == 0 && resultType is not null)
        {
            Function(function, $" => {Conversion.Write(resultType, code)};");
            return;
        }

        // The return value goes in front of the out and ref values. An instance method bool
        // TryGet(string key, out int value) reads key from place 2, stores value in a1 and returns
        // the sum of writing result and then a1; C# evaluates the terms from left to right, so the
        // script receives them in that order.
        if (resultType is not null)
        {
            code = $"var result = {code}";
            results.Insert(0, Conversion.Write(resultType, "result")!);
        }

        Function(function, $" {{ {before}{code};{after} return {(results.Count == 0 ? "0" : string.Join(" + ", results))}; }}");
    }

    /// <summary>Whether a method may change the collection passed for a parameter, which is then written back into the script's table.</summary>
    private static bool IsChangeable(IParameterSymbol parameter) => !parameter.IsParams
        && (Conversion.IsMap(parameter.Type)
            || (Conversion.ElementOf(parameter.Type) is { } element
                && (parameter.Type.Name == "List" || (parameter.Type.TypeKind == TypeKind.Array && element.IsValueType))));

    /// <summary>
    /// Returns null if the type can't be converted, which CanCall uses as its test. An optional
    /// argument is replaced by its default when missing, and a params array reads from its place
    /// onwards.
    /// </summary>
    private static string? Argument(IParameterSymbol parameter, int place)
    {
        if (parameter.IsParams) return Conversion.ReadRest(parameter.Type, place);
        string? read = Conversion.Read(parameter.Type, place);
        return read is not null && parameter.IsOptional ? $"call.IsMissing({place}) ? {Default(parameter)} : {read}" : read;
    }

    /// <summary>
    /// The value is formatted as a plain literal and cast, since an enum's default is given as a
    /// number and a float's literal lacks its suffix. The inner brackets are needed for negatives:
    /// (Mode)-1 would be read as a subtraction, (Mode)(-1) is a cast.
    /// </summary>
    private static string Default(IParameterSymbol parameter)
    {
        string type = Conversion.NameOf(parameter.Type);
        return parameter.ExplicitDefaultValue is not { } value || parameter.Type.IsReferenceType && value is not string
            ? $"default({type})"
            : $"({type})({SymbolDisplay.FormatPrimitive(value, quoteStrings: true, useHexadecimalNumbers: false)})";
    }

    /// <summary>
    /// One argument can mean just the minus sign, as negation is the single unary operator in the
    /// operators table.
    /// </summary>
    private string Invocation(IMethodSymbol method, List<string> arguments) => method.MethodKind switch
    {
        MethodKind.Constructor => $"new {Owner}({string.Join(", ", arguments)})",
        MethodKind.UserDefinedOperator when arguments.Count == 1 => $"-{arguments[0]}",
        MethodKind.UserDefinedOperator => $"{arguments[0]} {Sign(method.Name)} {arguments[1]}",
        _ => $"{Target(method.IsStatic)}.{NameIn(method)}({string.Join(", ", arguments)})",
    };

    /// <summary>
    /// The last branch stands for op_LessThanOrEqual, the one binary operator left in the table. An
    /// operator added there without a branch here would be written as &lt;=.
    /// </summary>
    private static string Sign(string name) => name switch
    {
        "op_Addition" => "+",
        "op_Subtraction" => "-",
        "op_Multiply" => "*",
        "op_Division" => "/",
        "op_Modulus" => "%",
        "op_LessThan" => "<",
        _ => "<=",
    };

    // ---- Delegate and collection types that members use --------------------------------------------------------

    private void Mention(ITypeSymbol type)
    {
        // Goes down into nested types, so a list of lists registers the outer and then the inner
        // one. For a map, the key type appears in the entry but is not followed further.
        if (type is INamedTypeSymbol { TypeKind: TypeKind.Delegate } callback) WriteCallback(callback);
        else if (Conversion.ElementOf(type) is { } element) Mention($"List<{Conversion.NameOf(element)}>()", element);
        else if (Conversion.IsMap(type) && type is INamedTypeSymbol { TypeArguments: var inner })
            Mention($"Map<{Conversion.NameOf(inner[0])}, {Conversion.NameOf(inner[1])}>()", inner[1]);
    }

    private void Mention(string entry, ITypeSymbol inner)
    {
        // Recorded before the recursion, so that a type met again further down returns here.
        if (!mentioned.Add(entry)) return;
        List(entry);
        Mention(inner);
    }

    private void WriteCallback(INamedTypeSymbol callback)
    {
        string name = Conversion.NameOf(callback);
        if (!mentioned.Add(name)) return;

        var invoke = callback.DelegateInvokeMethod!;
        // The count has just grown and never shrinks, so the number is unique within the class.
        // Collections are counted too, which can leave gaps. It has to be fixed before the
        // parameters are mentioned below.
        string function = $"invoke_{mentioned.Count}";
        string parameters = string.Join(", ", invoke.Parameters.Select((_, i) => $"a{i}"));
        string values = string.Join(", ", invoke.Parameters.Select((_, i) => $"global::Scripting.LuaValue.From(a{i})"));
        string call = invoke.ReturnsVoid ? "Call" : $"Call<{Conversion.NameOf(invoke.ReturnType)}>";
        // Registers both directions: the lambda turns a Lua function into a delegate, and the
        // function pointer lets a script call a delegate that it received.
        List($"Callback<{name}>(static f => ({parameters}) => f.{call}({values}), &{function})");

        // The delegate itself is at place 1, so its arguments start at 2.
        string arguments = string.Join(", ", invoke.Parameters.Select((parameter, i) => Conversion.Read(parameter.Type, i + 2)));
        string code = $"call.Self<{name}>()({arguments})";
        Function(function, invoke.ReturnsVoid ? $" {{ {code}; return 0; }}" : $" => {Conversion.Write(invoke.ReturnType, code)};");
        foreach (var parameter in invoke.Parameters) Mention(parameter.Type);
    }

    private static string NameIn(ISymbol member) =>
        SyntaxFacts.GetKeywordKind(member.Name) == SyntaxKind.None ? member.Name : "@" + member.Name;

    // ---- Text ------------------------------------------------------------------------------------------------

    private void List(string entry) => list.Append($"            type.{entry};\n");

    /// <summary>
    /// The body brings its own leading space and ending, either as an arrow expression with a
    /// semicolon or as a block. The int it returns is 0 where a call has no result.
    /// </summary>
    private void Function(string name, string body) => functions.Append($"        static int {name}(LuaCall call){body}\n");
}
