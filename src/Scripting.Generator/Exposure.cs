using System.Collections.Generic;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Scripting.Generator;

/// <summary>Determines which members of a type are exposed to scripts.</summary>
internal static class Exposure
{
    public const string Attribute = "Engine.Objects.ExposedAttribute";

    /// <summary>The exposed members of .NET's vector types, which can't carry our attributes.</summary>
    private static readonly HashSet<string> vectorMembers =
    [
        "X", "Y", "Z", "W", "Zero", "One", "UnitX", "UnitY", "UnitZ", "Identity", ".ctor",
        "Length", "LengthSquared", "Distance", "DistanceSquared", "Normalize", "Dot", "Cross", "Lerp", "Slerp", "Min", "Max", "Inverse",
        "op_Addition", "op_Subtraction", "op_Multiply", "op_Division", "op_UnaryNegation",
    ];

    public static readonly string[] VectorTypes =
        ["System.Numerics.Vector2", "System.Numerics.Vector3", "System.Numerics.Vector4", "System.Numerics.Quaternion"];

    public static bool IsExposed(ISymbol symbol) => IsMarked(symbol, "ExposedAttribute");

    /// <summary>Whether a symbol has the attribute of this name from Engine.Objects.</summary>
    public static bool IsMarked(ISymbol symbol, string attributeName) => symbol.GetAttributes().Any(attribute =>
        attribute.AttributeClass is { ContainingNamespace: { Name: "Objects", ContainingNamespace.Name: "Engine" } } type && type.Name == attributeName);

    /// <summary>Returns the members of a type that scripts can use: those marked as exposed, almost all public ones of a struct, or
    /// <see cref="vectorMembers"/> of .NET's vectors.</summary>
    public static IEnumerable<ISymbol> MembersOf(INamedTypeSymbol type)
    {
        bool isVector = VectorTypes.Contains(type.ToDisplayString());
        return WithGenericBases(type).SelectMany(declaring => declaring.GetMembers())
            .Where(member => member.DeclaredAccessibility == Accessibility.Public)
            .Where(member => isVector ? vectorMembers.Contains(member.Name) : type.TypeKind == TypeKind.Struct ? IsPlainMember(member) : IsExposed(member));
    }

    /// <summary>Returns a type and the generic classes directly above it, whose members are bound for each type that derives from them.</summary>
    private static IEnumerable<INamedTypeSymbol> WithGenericBases(INamedTypeSymbol type)
    {
        yield return type;
        for (var ancestor = type.BaseType; ancestor is { IsGenericType: true }; ancestor = ancestor.BaseType) yield return ancestor;
    }

    private static bool IsPlainMember(ISymbol member) => member switch
    {
        IMethodSymbol { MethodKind: MethodKind.Constructor } constructor => constructor.Parameters.Length > 0,
        IMethodSymbol { MethodKind: MethodKind.Ordinary } method => !method.IsOverride && method.Name is not ("Deconstruct" or "Equals" or "CompareTo"),
        IMethodSymbol { MethodKind: MethodKind.UserDefinedOperator } => true,
        IPropertySymbol or IFieldSymbol => true,
        _ => false,
    };
}
