using System.Reflection;
using System.Runtime;

namespace Startup;

/// <summary>Compiles methods in advance on a background thread, so that frames rarely wait for the JIT compiler.</summary>
/// <remarks>These are the methods that the last run used. The runtime records them in a profile.</remarks>
internal static class JitWarmUp
{
    private const string ProfileName = "compiled";

    /// <summary>In the background, loads all assemblies that the game needs, and then compiles the recorded methods.</summary>
    public static void Start(Assembly game) => Task.Run(() =>
    {
        // Loads all assemblies first. The profile would wait for each until the game itself needs it, and so never get ahead.
        var known = new HashSet<string>();
        LoadWithReferences(game, known);
        ProfileOptimization.SetProfileRoot(Folders.Cache);
        ProfileOptimization.StartProfile(ProfileName);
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
                // Some libraries reference others that are not needed here.
            }
        }
    }
}
