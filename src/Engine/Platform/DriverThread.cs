using static SDL.SDL3;

namespace Engine.Platform;

/// <summary>Asks the graphics driver, while it is loaded, to do its work on a thread of its own.</summary>
/// <remarks>
/// A software renderer works out every corner on the thread that draws. With one beside it the game already goes on.
/// Drivers look for the wish in the environment, which programs that are started later must not inherit.
/// </remarks>
internal sealed class DriverThread : IDisposable
{
    /// <summary>The second keeps the driver from telling the player about the first.</summary>
    private static readonly (string Name, string Value)[] wishes = [("mesa_glthread", "true"), ("MESA_DEBUG", "silent")];

    /// <summary>Those that nobody had set before.</summary>
    private readonly (string Name, string Value)[] own = Array.FindAll(wishes, static wish => Environment.GetEnvironmentVariable(wish.Name) is null);

    public DriverThread()
    {
        foreach (var (name, value) in own) SDL_setenv_unsafe(name, value, 1);
    }

    public void Dispose()
    {
        foreach (var (name, _) in own) SDL_unsetenv_unsafe(name);
    }
}
