/*
 * Reports LUA002 for an exposed method or accessor that takes a string and uses a file type while
 * its body has no call to ScriptPath. Check gets the whole body at once, lists the types whose
 * methods are called or whose objects are created, and compares their names with the two constants
 * below.
 */
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Operations;

namespace Scripting.Generator;

/// <summary>
/// Finds exposed members that open files without checking the path: scripts come from a server, so all their paths
/// must go through ScriptPath. Files that are opened by a called method are not found.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class ScriptPathAnalyzer : DiagnosticAnalyzer
{
    private const string Door = "Engine.Platform.ScriptPath";

    /// <summary>
    /// Compared with the full display name of the called method's type, so an entry must include
    /// its namespace.
    /// </summary>
    private static readonly string[] ways =
        ["System.IO.File", "System.IO.Directory", "System.IO.FileStream", "System.IO.FileInfo", "System.IO.DirectoryInfo", "Engine.Platform.SafeFile"];

    private static readonly DiagnosticDescriptor opensFiles = new(
        "LUA002", "Opens files for scripts", "{0} can be called by scripts and takes a path to a file: check it with ScriptPath", "Scripting", DiagnosticSeverity.Error, isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => [opensFiles];

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterOperationBlockAction(Check);
    }

    private static void Check(OperationBlockAnalysisContext context)
    {
        // An accessor carries no mark of its own, so the attribute is looked up on its property or
        // event. A setter passes the next test if the property is a string, because its value is a
        // parameter.
        if (context.OwningSymbol is not IMethodSymbol method || !Exposure.IsExposed(method.AssociatedSymbol ?? method)) return;
        if (!method.Parameters.Any(parameter => parameter.Type.SpecialType == SpecialType.System_String)) return;
        var used = context.OperationBlocks.SelectMany(block => block.DescendantsAndSelf()).Select(OwnerOf).Where(owner => owner is not null).ToArray();
        if (used.Any(ways.Contains) && !used.Contains(Door))
            context.ReportDiagnostic(Diagnostic.Create(opensFiles, method.Locations[0], method.Name));
    }

    /// <summary>
    /// Static and instance calls are named after the type that declares the method, creations after
    /// the type created. Other operations give null, which Check filters out.
    /// </summary>
    private static string? OwnerOf(IOperation operation) => operation switch
    {
        IInvocationOperation call => call.TargetMethod.ContainingType.ToDisplayString(),
        IObjectCreationOperation { Type: { } type } => type.ToDisplayString(),
        _ => null,
    };
}
