/*
 * Tests whether the binding generator could write code for each type, field, property, event and
 * method that carries the exposed attribute, and reports error LUA001 with the first obstacle
 * found. Check filters the symbols and passes them to FindProblem, which has one overload for
 * symbols, one for parameters and one for types. The latter two call the Conversion functions that
 * TypeWriter also uses, where null means that no conversion exists. No state is kept between
 * symbols, because concurrent execution is enabled.
 */
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Scripting.Generator;

/// <summary>Reports types and members that are marked as exposed but can't be reached by scripts, with the reason.</summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class ExposedAnalyzer : DiagnosticAnalyzer
{
    private static readonly DiagnosticDescriptor cannotExpose = new(
        "LUA001", "Can't be exposed to scripts", "Scripts can't reach {0}: {1}", "Scripting", DiagnosticSeverity.Error, isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => [cannotExpose];

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterSymbolAction(Check, SymbolKind.NamedType, SymbolKind.Field, SymbolKind.Property, SymbolKind.Event, SymbolKind.Method);
    }

    private static void Check(SymbolAnalysisContext context)
    {
        var symbol = context.Symbol;
        if (!Exposure.IsExposed(symbol)) return;
        if (FindProblem(symbol) is { } problem)
            context.ReportDiagnostic(Diagnostic.Create(cannotExpose, symbol.Locations[0], symbol.Name, problem));
    }

    private static string? FindProblem(ISymbol symbol)
    {
        // Walks outwards through all containing types, since a public method of an internal class
        // can't be called by the generated code either. The name in the message is that of the
        // first non-public symbol, which may be an outer type.
        for (var at = symbol; at is not (null or INamespaceSymbol); at = at.ContainingSymbol)
            if (at.DeclaredAccessibility != Accessibility.Public) return $"{at.Name} is not public";

        if (symbol is INamedTypeSymbol type) return type.IsGenericType ? "a generic type has no name in Lua; mark the types that derive from it" : null;
        // A generic type is exempt because marking it would itself be an error, by the line above.
        if (!symbol.ContainingType.IsGenericType && !Exposure.IsExposed(symbol.ContainingType))
            return $"mark its type {symbol.ContainingType.Name} with [Exposed] too";

        // Order matters: an indexer is also a property, and a generic method also a method, so the
        // narrower patterns come first.
        return symbol switch
        {
            IPropertySymbol { IsIndexer: true } => "an indexer has no name; add a method",
            IPropertySymbol property => FindProblem(property.Type),
            IFieldSymbol field => FindProblem(field.Type),
            IEventSymbol action => FindProblem(action.Type),
            IMethodSymbol { IsGenericMethod: true } => "it is generic; expose an overload that takes a Type",
            IMethodSymbol method => method.Parameters.Select(FindProblem).FirstOrDefault(problem => problem is not null)
                ?? (method.ReturnsVoid ? null : FindProblem(method.ReturnType)),
            _ => null,
        };
    }

    private static string? FindProblem(IParameterSymbol parameter) =>
        (parameter.IsParams ? Conversion.ReadRest(parameter.Type, 1) : Conversion.Read(parameter.Type, 1)) is null
            ? $"its parameter {parameter.Name} is a {parameter.Type.ToDisplayString()}, which can't be converted to Lua"
            : null;

    private static string? FindProblem(ITypeSymbol type) =>
        Conversion.Write(type, "") is null ? $"it returns a {type.ToDisplayString()}, which can't be converted to Lua" : null;
}
