using SDL;
using static SDL.SDL3;

namespace Engine.Platform;

/// <summary>The display, and the game's window on it. The size is that of the window's content, in pixels.</summary>
[Exposed]
public static unsafe class Screen
{
    private const float DotsPerInchAtScaleOne = 96;

    private static readonly LaunchOptions withoutWindow = new();

    [Exposed] public static int Width => Window.Main?.Width ?? withoutWindow.Width;

    [Exposed] public static int Height => Window.Main?.Height ?? withoutWindow.Height;

    public static float DotsPerInch =>
        Display is var display && display != 0 && SDL_GetDisplayContentScale(display) is > 0 and var scale ? DotsPerInchAtScaleOne * scale : DotsPerInchAtScaleOne;

    public static ScreenOrientation Orientation => Width >= Height ? ScreenOrientation.LandscapeLeft : ScreenOrientation.Portrait;

    /// <summary>Whether the window fills the screen. Setting this to false restores the previous size.</summary>
    [Exposed]
    public static bool IsFullScreen
    {
        get => Window.Main is { IsFullScreen: true };
        set
        {
            if (Window.Main is { } window) window.IsFullScreen = value;
        }
    }

    /// <summary>The current mode of the display.</summary>
    public static Resolution Resolution =>
        Display is var display && display != 0 && SDL_GetCurrentDisplayMode(display) is var mode && mode != null ? Read(*mode) : new Resolution(Width, Height, 0);

    /// <summary>The modes that the display supports in full screen.</summary>
    public static Resolution[] Resolutions
    {
        get
        {
            if (Display is var display && display == 0) return [];
            using var modes = SDL_GetFullscreenDisplayModes(display);
            if (modes is null) return [];
            var all = new Resolution[modes.Count];
            for (int i = 0; i < all.Length; i++) all[i] = Read(modes[i]);
            return all;
        }
    }

    /// <summary>Whether the display stays on without user input (the screen saver is disabled).</summary>
    public static bool NeverSleeps
    {
        get => !SDL_ScreenSaverEnabled();
        set
        {
            if (value) SDL_DisableScreenSaver();
            else SDL_EnableScreenSaver();
        }
    }

    private static SDL_DisplayID Display => Window.Main is { } window ? window.Display : 0;

    [Exposed]
    public static void SetSize(int width, int height, bool fullScreen)
    {
        if (Window.Main is not { } window) return;
        window.IsFullScreen = fullScreen;
        if (!fullScreen) window.SetSize(width, height);
    }

    private static Resolution Read(in SDL_DisplayMode mode) =>
        new((int)(mode.w * mode.pixel_density), (int)(mode.h * mode.pixel_density), mode.refresh_rate);
}
