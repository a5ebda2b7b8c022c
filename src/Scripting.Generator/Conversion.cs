using System.Linq;
using Microsoft.CodeAnalysis;

namespace Scripting.Generator;

/// <summary>Generates the expressions that convert values between Lua and C# types.</summary>
internal static class Conversion
{
    public static string NameOf(ITypeSymbol type) => type.ToDisplayString(SymbolDisplayFormat.FullyQualifiedFormat);

    /// <summary>Returns the expression that reads an argument; null for a type without a conversion.</summary>
    /// <param name="place">The index of the argument on the Lua stack, from 1 on.</param>
    public static string? Read(ITypeSymbol type, int place)
    {
        string name = NameOf(type);
        switch (type.SpecialType)
        {
            case SpecialType.System_Boolean: return $"call.Bool({place})";
            case SpecialType.System_Int32: return $"call.Int({place})";
            case SpecialType.System_Int64: return $"call.Long({place})";
            case SpecialType.System_UInt64: return $"(ulong)call.Long({place})";
            case SpecialType.System_Single: return $"call.Float({place})";
            case SpecialType.System_Double: return $"call.Double({place})";
            case SpecialType.System_String: return $"call.Text({place})";
            case SpecialType.System_Object: return $"call.Any({place})";
            case SpecialType.System_Collections_IEnumerator: return $"call.Steps({place})";
        }

        if (type.TypeKind == TypeKind.Enum) return $"({name})call.Long({place})";
        if (IsBytes(type)) return type.IsRefLikeType ? $"call.Bytes({place})" : $"call.ByteArray({place})";
        if (name == "global::System.Type" && type.NullableAnnotation == NullableAnnotation.NotAnnotated) return $"call.Class({place})";
        if (!CanCross(type)) return null;
        if (ElementOf(type) is { } element) return $"call.Items<{name}, {NameOf(element)}>({place})";
        if (IsMap(type)) return $"call.Map<{string.Join(", ", ((INamedTypeSymbol)type).TypeArguments.Select(NameOf))}>({place})";
        if (ConvertsToInt(type)) return $"({name})call.Int({place})";
        if (UnderNullable(type) is { } inner) return $"call.IsMissing({place}) ? null : ({name})({Read(inner, place)})";
        return type.IsValueType || type.TypeKind == TypeKind.Delegate || IsReference(type) ? $"call.Get<{name}>({place})" : $"call.Object<{name}>({place})";
    }

    /// <summary>
    /// Returns the expression that reads the new value of a field or property. Nil stands for an empty string or collection if the member
    /// doesn't accept null.
    /// </summary>
    public static string? ReadValue(ISymbol member, ITypeSymbol type, int place)
    {
        string? read = Read(type, place);
        if (read is null || type.NullableAnnotation != NullableAnnotation.NotAnnotated || TakesNull(member)) return read;
        if (type.SpecialType == SpecialType.System_String) return $"{read} ?? \"\"";
        return IsMap(type) ? $"{read} ?? new()" : ElementOf(type) is not null ? $"{read} ?? []" : read;
    }

    /// <summary>Returns the expression that reads all remaining arguments, for a params parameter; null for elements without a conversion.</summary>
    public static string? ReadRest(ITypeSymbol type, int place)
    {
        var element = type is IArrayTypeSymbol array ? array.ElementType : ((INamedTypeSymbol)type).TypeArguments[0];
        return CanCross(element) ? $"call.Rest<{NameOf(element)}>({place})" : null;
    }

    /// <summary>Returns the C# expression that passes a result to the script; null for a type without a conversion.</summary>
    public static string? Write(ITypeSymbol type, string value)
    {
        switch (type.SpecialType)
        {
            case SpecialType.System_UInt64 or SpecialType.System_Char: return $"call.Return((long){value})";
            case SpecialType.System_IntPtr: return $"call.ReturnAddress({value})";
            case SpecialType.System_String: return $"call.Return({value})";
            case >= SpecialType.System_Boolean and <= SpecialType.System_Double: return $"call.Return({value})";
            case SpecialType.System_Collections_IEnumerator: return $"call.Return((object){value})";
        }

        if (type.TypeKind == TypeKind.Enum) return $"call.Return((long){value})";
        if (!CanCross(type)) return null;
        if (type.OriginalDefinition.SpecialType == SpecialType.System_Collections_Generic_IEnumerable_T)
            return $"call.Return((object)global::System.Linq.Enumerable.ToList({value}))";
        if (ConvertsToInt(type)) return $"call.Return((int){value})";
        return type.IsValueType && UnderNullable(type) is null ? $"call.ReturnStruct({value})" : $"call.Return((object){value})";
    }

    /// <summary>Returns the expression that tests whether an argument fits a type, to choose between overloads.</summary>
    public static string Test(ITypeSymbol type, int place)
    {
        if (type.SpecialType is SpecialType.System_Single or SpecialType.System_Double or SpecialType.System_Decimal) return $"call.IsNumber({place})";
        if (type.SpecialType is >= SpecialType.System_Char and < SpecialType.System_Decimal || type.TypeKind == TypeKind.Enum || ConvertsToInt(type))
            return $"call.IsWholeNumber({place})";
        if (type.SpecialType == SpecialType.System_String || IsBytes(type)) return $"call.IsText({place})";
        return ElementOf(type) is not null || IsMap(type) ? $"call.IsItems<{NameOf(type)}>({place})" : $"call.Is<{NameOf(type)}>({place})";
    }

    /// <summary>Returns the element type of an array, list or collection interface; null for everything else, byte arrays included.</summary>
    public static ITypeSymbol? ElementOf(ITypeSymbol type) => type switch
    {
        IArrayTypeSymbol { Rank: 1 } array when !IsBytes(type) => array.ElementType,
        INamedTypeSymbol { TypeArguments.Length: 1, Name: "List" or "IList" or "IReadOnlyList" or "ICollection" or "IReadOnlyCollection" or "IEnumerable" } list
            when IsCollection(list) => list.TypeArguments[0],
        _ => null,
    };

    public static bool IsMap(ITypeSymbol type) => type is INamedTypeSymbol { Name: "Dictionary", TypeArguments.Length: 2 } map && IsCollection(map);

    /// <summary>Whether the type derives from <c>EngineObject</c>, so that an instance may be destroyed while scripts refer to it.</summary>
    public static bool IsEngineObject(ITypeSymbol? type) =>
        type is not null && (NameOf(type) == "global::Engine.Objects.EngineObject" || IsEngineObject(type.BaseType));

    private static bool IsCollection(INamedTypeSymbol type) => type.ContainingNamespace.ToDisplayString() == "System.Collections.Generic";

    private static bool CanCross(ITypeSymbol type) => type switch
    {
        IArrayTypeSymbol array => array.Rank == 1 && CanCross(array.ElementType),
        INamedTypeSymbol { TypeKind: TypeKind.Delegate, DelegateInvokeMethod: var call } => (call!.ReturnsVoid || CanCross(call.ReturnType))
            && call.Parameters.All(parameter => parameter.RefKind == RefKind.None && CanCross(parameter.Type)),
        INamedTypeSymbol named => named.TypeKind != TypeKind.Error && !named.IsRefLikeType && named.SpecialType != SpecialType.System_Void
            && named.TypeArguments.All(CanCross),
        _ => false,
    };

    private static bool IsReference(ITypeSymbol type) =>
        NameOf(type) is "global::System.Type" or "global::Scripting.LuaTable" or "global::Scripting.LuaFunction";

    /// <summary>Whether the type is a byte array or a read-only span of bytes, which scripts see as a binary string.</summary>
    private static bool IsBytes(ITypeSymbol type) =>
        type is IArrayTypeSymbol { ElementType.SpecialType: SpecialType.System_Byte } || NameOf(type) == "global::System.ReadOnlySpan<byte>";

    private static bool TakesNull(ISymbol member) => member.GetAttributes().Any(attribute => attribute.AttributeClass?.Name == "AllowNullAttribute");

    private static ITypeSymbol? UnderNullable(ITypeSymbol type) =>
        type is INamedTypeSymbol { OriginalDefinition.SpecialType: SpecialType.System_Nullable_T } nullable ? nullable.TypeArguments[0] : null;

    /// <summary>Whether a struct converts implicitly to int and back, like a layer mask. Scripts see it as a number.</summary>
    private static bool ConvertsToInt(ITypeSymbol type) =>
        type.TypeKind == TypeKind.Struct && type.SpecialType == SpecialType.None && type.GetMembers("op_Implicit").OfType<IMethodSymbol>()
            .Count(conversion => conversion.ReturnType.SpecialType == SpecialType.System_Int32
                || conversion.Parameters[0].Type.SpecialType == SpecialType.System_Int32) == 2;
}
