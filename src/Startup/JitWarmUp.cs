using System.Reflection;
using System.Runtime;

namespace Startup;

/// <summary>Has the code that the game needed last time compiled on a core of its own, before a frame has to wait for it.</summary>
/// <remarks>The runtime remembers what was compiled from here on, and writes it down when the program ends. After an update it starts afresh.</remarks>
internal static class JitWarmUp
{
    private const string Memory = "compiled";

    /// <summary>Begins beside the game.</summary>
    public static void Start(Assembly game) => Task.Run(() =>
    {
        // It would wait for each assembly until the game itself needs it, and so never get ahead.
        var known = new HashSet<string>();
        LoadWithReferences(game, known);
        ProfileOptimization.SetProfileRoot(Folders.Cache);
        ProfileOptimization.StartProfile(Memory);
    });

    private static void LoadWithReferences(Assembly assembly, HashSet<string> known)
    {
        foreach (var reference in assembly.GetReferencedAssemblies())
        {
            if (!known.Add(reference.Name!)) continue;
            try
            {
                LoadWithReferences(Assembly.Load(reference), known);
            }
            catch (Exception exception) when (exception is IOException or BadImageFormatException)
            {
                // Some libraries name others that nobody needs here.
            }
        }
    }
}
