/*
 * Runs the project's analysers and its binding generator on small samples compiled in memory. The
 * three theories put a member or an expression into a class Sample, pass it to Analyse, and
 * compare the number of diagnostics and their text. The last test runs the generator twice to see
 * whether it reuses its output. Compile and Parse give all samples the same references, options
 * and using directive.
 */
using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Diagnostics;
using Scripting.Generator;

namespace Scripting.Tests;

public sealed class AnalyserTests
{
    /// <summary>
    /// The list that the runtime was started with includes the dependencies of this test project,
    /// so samples can use engine types as well as the platform's.
    /// </summary>
    private static readonly MetadataReference[] references =
        [.. ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(':').Select(path => MetadataReference.CreateFromFile(path))];

    /// <summary>
    /// A null problem means that the member is accepted. Otherwise exactly one diagnostic is
    /// expected, so a second one for the same mistake also fails the test.
    /// </summary>
    [Theory]
    [InlineData("[Exposed] public int value;", null)]
    [InlineData("[Exposed] public void Take(System.Span<int> span) { }", "parameter span is a System.Span<int>, which can't be converted to Lua")]
    [InlineData("[Exposed] public unsafe int* Find() => null;", "returns a int*")]
    [InlineData("[Exposed] public T Find<T>() => default!;", "generic; expose an overload that takes a Type")]
    [InlineData("[Exposed] internal int value;", "value is not public")]
    [InlineData("public class Inner { [Exposed] public int value; }", "mark its type Inner with [Exposed] too")]
    public async Task Exposed_member_that_scripts_cannot_use_is_a_build_error(string member, string? problem)
    {
        var found = await Analyse(new ExposedAnalyzer(), $"[Exposed] public class Sample {{ {member} }}");
        Assert.Equal(problem is null ? 0 : 1, found.Length);
        if (problem is not null) Assert.Contains(problem, found[0].GetMessage());
    }

    /// <summary>
    /// An error needs three things together: an exposed member, a path that comes from its
    /// parameter, and no ScriptPath call around it. Each of the last three rows takes away one of
    /// them.
    /// </summary>
    [Theory]
    [InlineData("[Exposed] public void Delete(string path) => System.IO.File.Delete(path);", true)]
    [InlineData("[Exposed] public Sample(string path) { new System.IO.FileStream(path, System.IO.FileMode.Open).Dispose(); }", true)]
    [InlineData("[Exposed] public void Delete(string path) => System.IO.File.Delete(Engine.Platform.ScriptPath.ToWrite(path));", false)]
    [InlineData("public void Delete(string path) => System.IO.File.Delete(path);", false)]
    [InlineData("[Exposed] public void Clear() => System.IO.File.Delete(\"own\");", false)]
    public async Task Exposed_member_that_uses_an_unchecked_path_from_scripts_is_a_build_error(string member, bool isError) =>
        Assert.Equal(isError ? 1 : 0, (await Analyse(new ScriptPathAnalyzer(), $"[Exposed] public class Sample {{ {member} }}")).Length);

    /// <summary>
    /// An engine object can be destroyed while its reference is not null, so a plain null test
    /// misses it. The rows with null are accepted: OrNull() was called, the value comes fresh from
    /// a look-up, it is a string, or the field is marked [BareReference].
    /// </summary>
    [Theory]
    [InlineData("target?.Name", "write target.OrNull()?.")]
    [InlineData("((EngineObject?)target)?.Name", "may be destroyed")]
    [InlineData("target ?? other", "write target.OrNull() ??")]
    [InlineData("target is null", "write !target")]
    [InlineData("target is not null", "write target alone")]
    [InlineData("target is { } found", "write target.OrNull() is { }")]
    [InlineData("target.OrNull()?.Name", null)]
    [InlineData("other.GetComponent<Transform>()?.Tag", null)]
    [InlineData("text?.Length", null)]
    [InlineData("bare?.Name", null)]
    [InlineData("Local()", null)]
    [InlineData("LocalOfField()", "may be destroyed")]
    public async Task Null_test_that_misses_destroyed_objects_is_a_build_error(string expression, string? remedy)
    {
        // The two local functions under test are added only for the row that calls them.
        // LocalOfField is itself an error, and would add a diagnostic to each of the other rows.
        var found = await Analyse(new OrNullAnalyzer(), $$"""
            public class Sample
            {
                private GameObject? target;
                private readonly GameObject other = new();
                private string? text;
                [BareReference] private GameObject? bare;
                public object? Test() => {{expression}};
                {{(expression == "Local()" ? "private string? Local() { var local = GameObject.Find(\"x\"); return local?.Name; }" : "")}}
                {{(expression == "LocalOfField()" ? "private string? LocalOfField() { var local = target; return local?.Name; }" : "")}}
            }
            """);
        Assert.Equal(remedy is null ? 0 : 1, found.Length);
        if (remedy is not null) Assert.Contains(remedy, found[0].GetMessage());
    }

    [Fact]
    public void Generated_bindings_are_reused_when_other_code_changes()
    {
        var compilation = Compile("[Exposed] public class Sample { [Exposed] public int value; } public class Other { }");
        // Tracking must be switched on, or the run result would have no steps to inspect.
        // RunGenerators returns a new driver that holds the cache, so the second run has to start
        // from that one.
        var driver = CSharpGeneratorDriver.Create([new BindingGenerator().AsSourceGenerator()], driverOptions: new GeneratorDriverOptions(default, trackIncrementalGeneratorSteps: true))
            .RunGenerators(compilation);
        // Only the unexposed class gets another name; the text of Sample stays the same.
        var changed = compilation.ReplaceSyntaxTree(compilation.SyntaxTrees[0], Parse("[Exposed] public class Sample { [Exposed] public int value; } public class Another { }"));
        var result = driver.RunGenerators(changed).GetRunResult().Results[0];

        // Shows that there is output at all, since the check of all outputs below would also pass
        // on an empty list.
        Assert.Contains(result.GeneratedSources, source => source.HintName == "Sample.g.cs");
        // Cached means that the output step was not run again, because its input was equal to the
        // one before.
        Assert.All(result.TrackedOutputSteps.SelectMany(step => step.Value).SelectMany(step => step.Outputs), output => Assert.Equal(IncrementalStepRunReason.Cached, output.Reason));
    }

    private static async Task<ImmutableArray<Diagnostic>> Analyse(DiagnosticAnalyzer analyser, string code)
    {
        var compilation = Compile(code);
        // A sample with a compile error could give misleading diagnostics, so a mistake in a test
        // row stops here. Warnings are allowed.
        Assert.DoesNotContain(compilation.GetDiagnostics(), diagnostic => diagnostic.Severity == DiagnosticSeverity.Error);
        return await compilation.WithAnalyzers([analyser]).GetAnalyzerDiagnosticsAsync();
    }

    /// <summary>
    /// Unsafe code is needed for the row with int*, and nullable references for the question marks
    /// in the samples.
    /// </summary>
    private static CSharpCompilation Compile(string code) => CSharpCompilation.Create(
        "Sample", [Parse(code)], references, new CSharpCompilationOptions(OutputKind.DynamicallyLinkedLibrary, allowUnsafe: true, nullableContextOptions: NullableContextOptions.Enable));

    /// <summary>
    /// The using directive lets samples write GameObject without its namespace.
    /// </summary>
    private static SyntaxTree Parse(string code) => CSharpSyntaxTree.ParseText($"using Engine.Objects;\n{code}");
}
