using static SDL.SDL3;

namespace Engine.Platform;

/// <summary>Makes the graphics driver work on a thread of its own. Dispose of this object once the driver is loaded.</summary>
/// <remarks>
/// A software renderer processes every vertex on the thread that issues the draw calls. With a driver thread the game continues
/// meanwhile. The setting consists of environment variables. Disposing removes them, so that other programs don't inherit them.
/// </remarks>
internal sealed class DriverThreading : IDisposable
{
    /// <summary>The environment variables that give the graphics driver its own thread, and suppress its message about that.</summary>
    private static readonly (string Name, string Value)[] wishes = [("mesa_glthread", "true"), ("MESA_DEBUG", "silent")];

    /// <summary>Those of the environment variables in <see cref="wishes"/> that the user had not set. Only these are changed.</summary>
    private readonly (string Name, string Value)[] own = Array.FindAll(wishes, static wish => Environment.GetEnvironmentVariable(wish.Name) is null);

    public DriverThreading()
    {
        foreach (var (name, value) in own) SDL_setenv_unsafe(name, value, 1);
    }

    public void Dispose()
    {
        foreach (var (name, _) in own) SDL_unsetenv_unsafe(name);
    }
}
