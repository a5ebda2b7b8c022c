using SDL;
using static SDL.SDL3;

namespace Engine.Platform;

/// <summary>The game's window, with the OpenGL context for all rendering.</summary>
/// <remarks>Also works without a display, if SDL_VIDEODRIVER is "offscreen". Use it only on the thread that created it; its OpenGL context can
/// move to another thread.</remarks>
[Exposed]
public sealed unsafe class Window : IDisposable
{
    private readonly bool hasDisplay;
    private readonly SDL_GLContextState* context;
    private readonly List<SharedContext> shared = [];
    private SDL_Window* handle;
    private int refreshesPerFrame = 1;

    /// <summary>Opens a window with a content size in pixels.</summary>
    public Window(string title, int width, int height)
    {
        // The input feed simulates the mouse for touches, so that it does so for simulated touches too.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        using var ownThread = new DriverThreading();
        Require(SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO), "No display was found (--headless draws without one)");
        hasDisplay = SDL_GetCurrentVideoDriver() != "offscreen";
        AskForContext();
        handle = Create(title, width, height);
        Require(handle != null, "The window could not be opened");
        context = SDL_GL_CreateContext(handle);
        Require(context != null, "OpenGL 4.5 is needed to draw, and the graphics driver does not offer it");
        if (PixelDensity != 1) SetSize(width, height);
        ReadSize();
        IsFocused = true;
        Main = this;
    }

    /// <summary>The game's window, or null while none is open.</summary>
    [Exposed] public static Window? Main { get; private set; }

    /// <summary>Raised when <see cref="Width"/> or <see cref="Height"/> has changed.</summary>
    public event Action? Resized;

    /// <summary>Raised when the player asks to close the window. The window itself stays open: <see cref="Application"/> ends the program.</summary>
    public event Action? CloseRequested;

    /// <summary>Raised when the window was minimised, maximised or restored, or gained or lost the keyboard focus.</summary>
    public event Action? StateChanged;

    /// <summary>The width of the content in pixels.</summary>
    public int Width { get; private set; }

    public int Height { get; private set; }

    /// <summary>Pixels per unit of the display server, in which mouse positions are reported.</summary>
    public float PixelDensity => SDL_GetWindowPixelDensity(handle) is > 0 and var density ? density : 1;

    public bool IsMinimised { get; private set; }

    public bool IsFocused { get; private set; }

    public string Title
    {
        get => SDL_GetWindowTitle(handle) ?? "";
        set => SDL_SetWindowTitle(handle, value);
    }

    public bool IsFullScreen
    {
        get => (SDL_GetWindowFlags(handle) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;
        set => SDL_SetWindowFullscreen(handle, value);
    }

    /// <summary>Whether <see cref="Swap"/> waits for the display's refresh (VSync). Always false without a display.</summary>
    public bool VerticalSync
    {
        get
        {
            int interval;
            return hasDisplay && SDL_GL_GetSwapInterval(&interval) && interval != 0;
        }
        set => SDL_GL_SetSwapInterval(value ? refreshesPerFrame : 0);
    }

    /// <summary>The swap interval with vertical sync: the number of display refreshes for which each frame stays visible.</summary>
    internal int RefreshesPerFrame
    {
        set
        {
            if (refreshesPerFrame == value) return;
            refreshesPerFrame = value;
            if (VerticalSync) VerticalSync = true;
        }
    }

    internal SDL_DisplayID Display => SDL_GetDisplayForWindow(handle);

    /// <summary>Changes the size of the content, in pixels.</summary>
    public void SetSize(int width, int height)
    {
        if (hasDisplay)
        {
            float density = PixelDensity;
            SDL_SetWindowSize(handle, (int)MathF.Round(width / density), (int)MathF.Round(height / density));
            SDL_SyncWindow(handle);
        }
        else
        {
            Replace(width, height);
        }

        UpdateSize();
    }

    [Exposed]
    public void Minimise()
    {
        if (hasDisplay) SDL_MinimizeWindow(handle);
        else TakeMinimised(true);
    }

    [Exposed]
    public void Restore()
    {
        if (hasDisplay) SDL_RestoreWindow(handle);
        else TakeMinimised(false);
    }

    /// <summary>Sets the icon that the system shows in its task bar and beside the title.</summary>
    /// <param name="pixels">Red, green, blue and alpha of each pixel, row by row from the bottom.</param>
    public void SetIcon(int width, int height, ReadOnlySpan<byte> pixels)
    {
        int row = width * 4;
        if (pixels.Length != row * height) throw new ArgumentException($"An icon of {width} x {height} pixels takes {row * height} bytes, not {pixels.Length}.");
        var surface = SDL_CreateSurface(width, height, SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888);
        if (surface == null) return;
        for (int i = 0; i < height; i++) pixels.Slice((height - 1 - i) * row, row).CopyTo(new Span<byte>((byte*)surface->pixels + (i * surface->pitch), row));
        SDL_SetWindowIcon(handle, surface);
        SDL_DestroySurface(surface);
    }

    /// <summary>Presents the rendered frame.</summary>
    public void Swap() => SDL_GL_SwapWindow(handle);

    /// <summary>Makes this window's OpenGL context current on the calling thread.</summary>
    public void MakeCurrent() => Require(SDL_GL_MakeCurrent(handle, context), "The drawing context could not be taken up");

    /// <summary>Releases the window's OpenGL context from the calling thread, so that another thread can call <see cref="MakeCurrent"/>.</summary>
    internal void ReleaseContext() => SDL_GL_MakeCurrent(handle, null);

    /// <summary>Creates a background thread with its own OpenGL context, for the lifetime of this window; null if the driver refuses.</summary>
    public SharedContext? Share()
    {
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 1);
        var unseen = SDL_CreateWindow("", 1, 1, SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_HIDDEN);
        var second = unseen == null ? null : SDL_GL_CreateContext(unseen);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 0);
        MakeCurrent();
        if (second == null)
        {
            if (unseen != null) SDL_DestroyWindow(unseen);
            return null;
        }

        shared.Add(new SharedContext(unseen, second));
        return shared[^1];
    }

    /// <summary>Returns the address of an OpenGL function, or 0. The graphics device loads its functions with it.</summary>
    public nint GetProcAddress(string name) => SDL_GL_GetProcAddress(name);

    /// <summary>Hides the window at the end of the program. Doesn't destroy its OpenGL context: that crashes the graphics driver if one of its
    /// threads has only just started.</summary>
    internal void CloseForExit()
    {
        Main = null;
        shared.ForEach(static context => context.Close());
        SDL_HideWindow(handle);
    }

    public void Dispose()
    {
        if (handle == null) return;
        if (Main == this) Main = null;
        shared.ForEach(static context => context.Destroy());
        SDL_GL_DestroyContext(context);
        SDL_DestroyWindow(handle);
        handle = null;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    /// <summary>Starts text input. An input method shows its candidates beside the given area, in pixels from the window's bottom left.</summary>
    internal void BeginTextInput(Rect field)
    {
        float density = PixelDensity;
        var area = new SDL_Rect
        {
            x = (int)(field.X / density),
            y = (int)((Height - field.Y - field.Height) / density),
            w = (int)(field.Width / density),
            h = (int)(field.Height / density),
        };
        SDL_SetTextInputArea(handle, &area, 0);
        if (!SDL_TextInputActive(handle)) SDL_StartTextInput(handle);
    }

    internal void EndTextInput() => SDL_StopTextInput(handle);

    /// <summary>Converts a position from units of the display server, from the window's top left, to pixels from its bottom left.</summary>
    internal Vector2 ToPixels(float x, float y)
    {
        float density = PixelDensity;
        return new Vector2(x * density, Height - (y * density));
    }

    /// <summary>Handles an event of this window.</summary>
    internal void Take(in SDL_WindowEvent told)
    {
        if (handle == null || told.windowID != SDL_GetWindowID(handle)) return;
        switch (told.type)
        {
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                UpdateSize();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                CloseRequested?.Invoke();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED or SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED:
                TakeMinimised(told.type == SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED or SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                IsFocused = told.type == SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED;
                StateChanged?.Invoke();
                break;
        }
    }

    private void TakeMinimised(bool isMinimised)
    {
        IsMinimised = isMinimised;
        StateChanged?.Invoke();
    }

    private static void AskForContext()
    {
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 4);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 5);
        // Passes that need depth draw into render targets. Without a depth buffer, software renderers fill the window faster.
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 0);
    }

    private static SDL_Window* Create(string title, int width, int height) => SDL_CreateWindow(title, width, height,
        SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);

    /// <summary>Creates a new window with another size for the same context, since an offscreen window can't be resized.</summary>
    private void Replace(int width, int height)
    {
        var old = handle;
        handle = Create(Title, width, height);
        Require(handle != null, "The window could not be resized");
        MakeCurrent();
        SDL_DestroyWindow(old);
    }

    private void UpdateSize()
    {
        int width = Width, height = Height;
        ReadSize();
        if (width != Width || height != Height) Resized?.Invoke();
    }

    private void ReadSize()
    {
        int width, height;
        if (!SDL_GetWindowSizeInPixels(handle, &width, &height)) return;
        Width = width;
        Height = height;
    }

    private void Require(bool success, string otherwise)
    {
        if (success) return;
        string? reason = SDL_GetError();
        Dispose();
        throw new PlatformException($"{otherwise}: {reason}");
    }
}
