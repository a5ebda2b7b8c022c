using System.Runtime.CompilerServices;
using static SDL.SDL3;

namespace Velmora.Tests;

/// <summary>Runs tests without window and sound, however they are started. Environment variables can override it.</summary>
internal static class WithoutDisplay
{
    [ModuleInitializer]
    internal static void Choose()
    {
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy"u8);
    }
}
