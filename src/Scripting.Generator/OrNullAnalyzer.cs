/*
 * Reports OBJ001 where an engine object is tested with an operator or pattern that compares the
 * plain reference. Initialize registers handlers for ?., ??, ??= and patterns, which all end in
 * Check with the tested expression, the text of the test and a template for the remedy. Check
 * filters by the expression's type, by marks on the surrounding code and by where the value comes
 * from. For the last, MayBeDestroyed judges an expression by its kind and asks SourcesOf for the
 * values of a local. The handlers share no changing state, as they may run concurrently.
 */
using System.Collections.Generic;
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Operations;

namespace Scripting.Generator;

/// <summary>Finds null tests that don't recognise a destroyed engine object, although it equals null.</summary>
/// <remarks>
/// Reports tests of nullable fields, properties and parameters, of array elements, and of locals that were assigned from one of these: the
/// object may have been destroyed since. The result of a method may be tested directly, since a look-up returns a living object or null.
/// </remarks>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class OrNullAnalyzer : DiagnosticAnalyzer
{
    private const string HomeOfObjects = "Engine.Objects";

    /// <summary>
    /// The placeholders are the tested expression, the test and the remedy, in that order. For a
    /// field target tested with ?. the last one reads target.OrNull()?. in the message.
    /// </summary>
    private static readonly DiagnosticDescriptor missesDestroyed = new(
        "OBJ001", "A null test misses destroyed objects", "'{0}' may be destroyed, and '{1}' doesn't see that: write {2}",
        "Objects", DiagnosticSeverity.Error, isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => [missesDestroyed];

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterOperationAction(
            static at => Check(at, ((IConditionalAccessOperation)at.Operation).Operation, "?.", "{0}.OrNull()?."), OperationKind.ConditionalAccess);
        context.RegisterOperationAction(
            static at => Check(at, ((ICoalesceOperation)at.Operation).Value, "??", "{0}.OrNull() ??"), OperationKind.Coalesce);
        context.RegisterOperationAction(
            static at => Check(at, ((ICoalesceAssignmentOperation)at.Operation).Target, "??=", "{0} = {0}.OrNull() ??"), OperationKind.CoalesceAssignment);
        context.RegisterOperationAction(CheckPattern, OperationKind.IsPattern);
    }

    private static void CheckPattern(OperationAnalysisContext context)
    {
        // Patterns of other shapes, such as a type test or one with property subpatterns, match no
        // case and are not reported.
        var test = (IIsPatternOperation)context.Operation;
        switch (test.Pattern)
        {
            case IConstantPatternOperation { Value.ConstantValue: { HasValue: true, Value: null } }:
                Check(context, test.Value, "is null", "!{0}");
                break;
            case INegatedPatternOperation { Pattern: IConstantPatternOperation { Value.ConstantValue: { HasValue: true, Value: null } } }:
                Check(context, test.Value, "is not null", "{0} alone");
                break;
            // An empty pattern is a pure null test only if it names no narrower type. If it does,
            // MatchedType differs from InputType and the case is skipped.
            case IRecursivePatternOperation { PropertySubpatterns.IsEmpty: true, DeconstructionSubpatterns.IsEmpty: true } pattern
                when SymbolEqualityComparer.Default.Equals(pattern.MatchedType, pattern.InputType):
                Check(context, test.Value, "is { }", "{0}.OrNull() is {{ }}");
                break;
        }
    }

    /// <summary>
    /// The remedy is a format string in which {0} stands for the tested source text, so literal
    /// braces in it must be doubled: {{ }} comes out as { }.
    /// </summary>
    private static void Check(OperationAnalysisContext context, IOperation tested, string test, string remedy)
    {
        if (!IsEngineObject(tested.Type) || IsBareMeant(context.ContainingSymbol) || !MayBeDestroyed(tested)) return;
        string name = tested.Syntax.ToString();
        context.ReportDiagnostic(Diagnostic.Create(missesDestroyed, tested.Syntax.GetLocation(), name, test, string.Format(remedy, name)));
    }

    /// <summary>
    /// Built-in conversions are looked through, while a user-defined one yields a new value and
    /// falls to the default. Fields, properties and parameters count if they are declared with a
    /// question mark and don't carry BareReferenceAttribute themselves. Anything not listed, such
    /// as a method call, counts as living.
    /// </summary>
    private static bool MayBeDestroyed(IOperation? source) => source switch
    {
        IConversionOperation { OperatorMethod: null } conversion => MayBeDestroyed(conversion.Operand),
        IFieldReferenceOperation { Field: { NullableAnnotation: NullableAnnotation.Annotated } field } => !IsMarked(field),
        IPropertyReferenceOperation { Property: { NullableAnnotation: NullableAnnotation.Annotated } property } => !IsMarked(property),
        IParameterReferenceOperation { Parameter: { NullableAnnotation: NullableAnnotation.Annotated } parameter } => !IsMarked(parameter),
        IArrayElementReferenceOperation => true,
        ILocalReferenceOperation local => SourcesOf(local).Any(MayBeDestroyed),
        _ => false,
    };

    /// <summary>
    /// Returns the expressions from which a local gets its value in its method; for a loop variable, the collection. Leaves out other locals, which
    /// could form a cycle.
    /// </summary>
    private static IEnumerable<IOperation?> SourcesOf(ILocalReferenceOperation local)
    {
        // Climbs to the root of the operation tree, so that assignments anywhere in the body are
        // found. Their order is not regarded: one that stands after the test counts too.
        IOperation body = local;
        while (body.Parent is not null) body = body.Parent;
        // Operations that give the local no value map to null and are dropped with the plain local
        // references. After var a = field; var b = a; a test of a is reported, but one of b is
        // not.
        return body.Descendants().Select(operation => operation switch
        {
            IVariableDeclaratorOperation declarator when Is(declarator.Symbol) => declarator.GetVariableInitializer()?.Value,
            ISimpleAssignmentOperation { Target: ILocalReferenceOperation target } assignment when Is(target.Local) => assignment.Value,
            IIsPatternOperation { Pattern: IDeclarationPatternOperation pattern } test when Is(pattern.DeclaredSymbol) => test.Value,
            IIsPatternOperation { Pattern: IRecursivePatternOperation pattern } test when Is(pattern.DeclaredSymbol) => test.Value,
            IForEachLoopOperation loop when loop.Locals.Any(Is) => loop.Collection,
            _ => null,
        }).Where(source => source is not (null or ILocalReferenceOperation));

        bool Is(ISymbol? symbol) => SymbolEqualityComparer.Default.Equals(symbol, local.Local);
    }

    /// <summary>
    /// A type parameter counts if one of its constraints is an engine object, directly or through
    /// another type parameter.
    /// </summary>
    private static bool IsEngineObject(ITypeSymbol? type) => type is ITypeParameterSymbol parameter
        ? parameter.ConstraintTypes.Any(IsEngineObject)
        : Conversion.IsEngineObject(type);

    /// <summary>
    /// Exempts the namespace that defines the objects, by its exact name, and code inside a marked
    /// member or type. The loop goes outwards from the member, so a mark on a class covers all its
    /// methods.
    /// </summary>
    private static bool IsBareMeant(ISymbol symbol)
    {
        if (symbol.ContainingNamespace.ToDisplayString() == HomeOfObjects) return true;
        for (var at = symbol; at is not null; at = at.ContainingSymbol)
            if (IsMarked(at)) return true;
        return false;
    }

    private static bool IsMarked(ISymbol symbol) => Exposure.IsMarked(symbol, "BareReferenceAttribute");
}
