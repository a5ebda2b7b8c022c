using System.Runtime.CompilerServices;
using static SDL.SDL3;

namespace Velmora.Tests;

/// <summary>Tests open no window and make no noise, however they are started. The environment can have it otherwise.</summary>
internal static class WithoutDisplay
{
    [ModuleInitializer]
    internal static void Choose()
    {
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy"u8);
    }
}
