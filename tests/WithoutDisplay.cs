using System.Runtime.CompilerServices;
using static SDL.SDL3;

namespace Velmora.Tests;

/// <summary>Runs all tests without window and sound, unless the environment variables of SDL choose other drivers.</summary>
internal static class WithoutDisplay
{
    [ModuleInitializer]
    internal static void Choose()
    {
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy"u8);
    }
}
