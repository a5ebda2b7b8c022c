using System.Collections.Generic;
using System.Collections.Immutable;
using System.Linq;
using System.Runtime.CompilerServices;
using System.Text;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Scripting.Generator;

/// <summary>Generates the script bindings of all exposed types, those of the project that it runs in and those of referenced projects.</summary>
[Generator]
public sealed class BindingGenerator : IIncrementalGenerator
{
    /// <summary>Caches the bindings of referenced assemblies, whose symbols are reused between runs as long as they don't change.</summary>
    private static readonly ConditionalWeakTable<IAssemblySymbol, Binding[]> known = new();

    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        var own = context.SyntaxProvider.ForAttributeWithMetadataName(
            Exposure.Attribute,
            static (node, _) => node is BaseTypeDeclarationSyntax,
            static (match, _) => BindOwn(match.SemanticModel.Compilation, (INamedTypeSymbol)match.TargetSymbol)).SelectMany(static (binding, _) => binding);
        var referenced = context.CompilationProvider.SelectMany(static (compilation, _) => ReadReferences(compilation));
        var assembly = context.CompilationProvider.Select(static (compilation, _) => compilation.AssemblyName ?? "");

        context.RegisterSourceOutput(own.Combine(assembly), static (output, pair) => WriteType(output, pair.Left, pair.Right));
        context.RegisterSourceOutput(referenced.Combine(assembly), static (output, pair) => WriteType(output, pair.Left, pair.Right));
        context.RegisterSourceOutput(own.Collect().Combine(referenced.Collect()).Combine(assembly), static (output, all) =>
            WriteList(output, all.Left.Left.AddRange(all.Left.Right), all.Right));
    }

    /// <summary>Whether the project references the Lua state. Others get no bindings, only the analysers.</summary>
    private static bool HasScripts(Compilation compilation) =>
        compilation.GetTypeByMetadataName("Scripting.LuaState") is { } state && !SymbolEqualityComparer.Default.Equals(state.ContainingAssembly, compilation.Assembly);

    private static ImmutableArray<Binding> BindOwn(Compilation compilation, INamedTypeSymbol type) =>
        HasScripts(compilation) && !type.IsGenericType ? [new Binding(type)] : [];

    private static IEnumerable<Binding> ReadReferences(Compilation compilation)
    {
        if (!HasScripts(compilation) || compilation.GetTypeByMetadataName(Exposure.Attribute)?.ContainingAssembly is not { } engine) return [];
        var vectors = Exposure.VectorTypes.Select(compilation.GetTypeByMetadataName).Where(type => type is not null).Select(type => new Binding(type!));
        return compilation.SourceModule.ReferencedAssemblySymbols
            .Where(assembly => SymbolEqualityComparer.Default.Equals(assembly, engine)
                || assembly.Modules.Any(module => module.ReferencedAssemblies.Contains(engine.Identity)))
            .SelectMany(assembly => known.GetValue(assembly, static assembly => TypesIn(assembly.GlobalNamespace).Select(type => new Binding(type)).ToArray()))
            .Concat(vectors);
    }

    private static IEnumerable<INamedTypeSymbol> TypesIn(INamespaceOrTypeSymbol container) =>
        container.GetMembers().OfType<INamespaceOrTypeSymbol>().SelectMany(member =>
            member is INamedTypeSymbol { DeclaredAccessibility: Accessibility.Public, IsGenericType: false } type && Exposure.IsExposed(type)
                ? TypesIn(member).Prepend(type)
                : TypesIn(member));

    private static void WriteType(SourceProductionContext output, Binding binding, string assembly) =>
        output.AddSource($"{binding.Path}.g.cs", InFile(assembly, binding.Source, $"using Owner = {binding.TypeName};\n"));

    private static void WriteList(SourceProductionContext output, ImmutableArray<Binding> bindings, string assembly)
    {
        if (bindings.IsEmpty) return;
        // A short name that several types share is ambiguous, and so left out.
        var unique = new HashSet<string?>(bindings.GroupBy(binding => binding.ShortName).Where(group => group.Count() == 1).Select(group => group.Key));
        var text = new StringBuilder();
        foreach (var binding in bindings.OrderBy(binding => binding.Path, System.StringComparer.Ordinal))
            text.Append($"        lua.Expose(\"{binding.Path}\", {(binding.ShortName is { } name && unique.Contains(name) ? $"\"{name}\"" : "null")}, &{binding.Id}.Bind);\n");

        output.AddSource("ScriptBindings.g.cs", InFile(assembly, $$"""
                /// <summary>Makes every exposed type known to a state. They are bound one by one, when first used.</summary>
                public static void Register(global::Scripting.LuaState lua)
                {
            {{text}}    }

            """));
    }

    private static string InFile(string assembly, string members, string alias = "") => $$"""
        // <auto-generated/>
        #nullable disable
        #pragma warning disable
        using Scripting.Binding;
        {{alias}}
        namespace {{assembly}};

        public static unsafe partial class ScriptBindings
        {
        {{members}}}

        """;

    /// <summary>The generated binding of one type. Compared by its text, so that unchanged types need no new output.</summary>
    private record struct Binding(string Path, string? ShortName, string Id, string TypeName, string Source)
    {
        public Binding(INamedTypeSymbol type) : this(TypeWriter.PathOf(type), ShortNameOf(type), TypeWriter.IdOf(type), Conversion.NameOf(type), TypeWriter.Write(type))
        {
        }

        /// <summary>Returns the type's short name if scripts may use that: for vectors and top-level engine types. Otherwise null.</summary>
        private static string? ShortNameOf(INamedTypeSymbol type)
        {
            string space = type.ContainingNamespace.ToDisplayString();
            return type.ContainingType is null && (space.StartsWith("Engine.") || space == "System.Numerics") ? type.Name : null;
        }
    }
}
