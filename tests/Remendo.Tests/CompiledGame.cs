using System.Reflection;
using System.Runtime.Loader;
using System.Security.Cryptography;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Emit;
using Patcher;
using Remendo.Core;

namespace Remendo.Tests;

/// <summary>A small game, compiled from released and from changed sources.</summary>
internal sealed class CompiledGame : IDisposable
{
    private static readonly MetadataReference[] libraries =
        [.. ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator).Select(static file => MetadataReference.CreateFromFile(file))];

    private static int count;

    private readonly string folder = Directory.CreateTempSubdirectory("patched-").FullName;
    private readonly string name = $"Game{Interlocked.Increment(ref count)}";
    private readonly string released;
    private readonly string changed;
    private readonly Assembly running;

    /// <summary>Compiles a game from its released and its changed source, and loads the released one.</summary>
    /// <param name="source">Contains a class "Game" with a static method "Run" that returns a string.</param>
    public CompiledGame(string source, string changedSource)
    {
        released = Compile("released", source);
        changed = Compile("changed", changedSource);
        File.Copy(typeof(PatchManager).Assembly.Location, Path.Combine(Path.GetDirectoryName(released)!, "Remendo.dll"));
        running = AssemblyLoadContext.Default.LoadFromAssemblyPath(released);
    }

    /// <summary>Runs the released game with the active patch, and returns its text.</summary>
    public string Run() => Run(running);

    /// <summary>Runs the changed game, without a patch.</summary>
    public string RunChanged() => Run(new AssemblyLoadContext(name).LoadFromAssemblyPath(changed));

    /// <summary>Patches the released game with the changes. Returns the reasons if some of them can't be patched; none on success.</summary>
    public string[] Patch() => Patch(changed);

    /// <summary>Removes the effect of the patch by applying an empty one.</summary>
    public void Restore() => Patch(released);

    public void Dispose() => Directory.Delete(folder, recursive: true);

    private static string Run(Assembly game) => (string)game.GetType("Game")!.GetMethod("Run")!.Invoke(null, null)!;

    private string[] Patch(string target)
    {
        var file = new MemoryStream();
        string[] refused = PatchMaker.Make(released, target, file).Refused;
        if (refused.Length > 0) return refused;
        file.Position = 0;
        PatchManager.Load(file, checkNew: true);
        return [];
    }

    private string Compile(string build, string source)
    {
        string file = Path.Combine(folder, $"{build}.dll"), woven = Path.Combine(folder, build, $"{name}.dll");
        var compilation = CSharpCompilation.Create(
            name, [CSharpSyntaxTree.ParseText($"using System; using System.Collections.Generic; using System.Linq; using System.Text.Json; using System.Text.Json.Serialization; using System.Threading.Tasks;\n{source}")], libraries,
            new CSharpCompilationOptions(OutputKind.DynamicallyLinkedLibrary, optimizationLevel: OptimizationLevel.Release, deterministic: true));
        using (FileStream code = File.Create(file), symbols = File.Create(Path.ChangeExtension(file, ".pdb")))
        {
            var result = compilation.Emit(code, symbols, options: new EmitOptions(debugInformationFormat: DebugInformationFormat.PortablePdb));
            Assert.True(result.Success, string.Join('\n', result.Diagnostics));
        }

        Weaver.Weave(file, woven, new WeavingSettings());
        return woven;
    }
}
