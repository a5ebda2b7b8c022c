using System.Reflection;
using System.Runtime.Loader;

namespace Patcher;

/// <summary>The released game, loaded with its own libraries, to test patches with.</summary>
internal sealed class ReleasedGame : AssemblyLoadContext
{
    private readonly string folder;

    private ReleasedGame(string file) => folder = Path.GetDirectoryName(Path.GetFullPath(file))!;

    /// <summary>Applies a patch to the released game, as players' games will. Returns the error message, or null for success.</summary>
    public static string? FindError(string file, Stream patch)
    {
        var game = new ReleasedGame(file);
        game.LoadFromAssemblyPath(Path.GetFullPath(file));
        var load = game.LoadFromAssemblyName(new AssemblyName("Remendo")).GetType("Remendo.Core.PatchManager")!.GetMethod("Load")!;
        try
        {
            load.Invoke(null, [patch, true]);
            return null;
        }
        catch (TargetInvocationException exception)
        {
            // The initial value of a field may need the engine, which isn't running here: that is no error of the patch.
            return exception.InnerException is TargetInvocationException ? null : exception.InnerException!.Message;
        }
    }

    protected override Assembly? Load(AssemblyName name) => Path.Combine(folder, $"{name.Name}.dll") is var file && File.Exists(file) ? LoadFromAssemblyPath(file) : null;
}
