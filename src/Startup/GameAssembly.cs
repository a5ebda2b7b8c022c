using System.Reflection;
using System.Runtime.Loader;

namespace Startup;

/// <summary>Loads the assembly with the game's own code. It is separate from the program, so that updates can replace it.</summary>
internal static class GameAssembly
{
    private const string Name = "Client";

    /// <summary>
    /// Loads the game's assembly from a folder. Its dependencies also come from there, except those that the program has itself. Throws a
    /// <see cref="PlatformException"/> when the assembly is missing or damaged.
    /// </summary>
    public static Assembly Load(string folder)
    {
        string path = Path.Combine(folder, $"{Name}.dll");
        if (!File.Exists(path)) throw new PlatformException($"The game is missing: there is no {path}. Install it anew.");
        try
        {
            var dependencies = new AssemblyDependencyResolver(path);
            // Called only for assemblies that the program doesn't have: all others are shared.
            AssemblyLoadContext.Default.Resolving += (context, wanted) =>
                dependencies.ResolveAssemblyToPath(wanted) is { } found ? context.LoadFromAssemblyPath(found) : null;
            AssemblyLoadContext.Default.ResolvingUnmanagedDll += (_, wanted) =>
                dependencies.ResolveUnmanagedDllToPath(wanted) is { } found ? System.Runtime.InteropServices.NativeLibrary.Load(found) : 0;
            return AssemblyLoadContext.Default.LoadFromAssemblyPath(path);
        }
        catch (Exception exception) when (exception is BadImageFormatException or FileLoadException or IOException or InvalidOperationException)
        {
            throw new PlatformException($"The game in {path} is damaged ({exception.Message.TrimEnd('.')}). Install it anew.");
        }
    }
}
