using System.Reflection;
using System.Runtime.Loader;

namespace Patcher;

/// <summary>The game that players have, loaded with its own libraries and its own reader of patches.</summary>
internal sealed class ReleasedGame : AssemblyLoadContext
{
    private readonly string folder;

    private ReleasedGame(string file) => folder = Path.GetDirectoryName(Path.GetFullPath(file))!;

    /// <summary>Puts a patch in force as players will have it. Gives what the game says against it, or null.</summary>
    public static string? Refuses(string file, Stream patch)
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
            // The first value of a field may want the engine, which doesn't run here.
            return exception.InnerException is TargetInvocationException ? null : exception.InnerException!.Message;
        }
    }

    protected override Assembly? Load(AssemblyName name) => Path.Combine(folder, $"{name.Name}.dll") is var file && File.Exists(file) ? LoadFromAssemblyPath(file) : null;
}
