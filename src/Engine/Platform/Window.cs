using SDL;
using static SDL.SDL3;

namespace Engine.Platform;

/// <summary>The window of the game, with the OpenGL context that everything is drawn in.</summary>
/// <remarks>Works without a display too, when SDL_VIDEODRIVER is "offscreen". Belongs to the thread that created it.</remarks>
[Exposed]
public sealed unsafe class Window : IDisposable
{
    private readonly bool hasDisplay;
    private readonly SDL_GLContextState* context;
    private readonly List<SharedContext> shared = [];
    private SDL_Window* handle;

    /// <summary>Opens a window whose picture has the given size in pixels.</summary>
    public Window(string title, int width, int height)
    {
        // Fingers move the mouse through the input feed, so that fed ones do so too.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        using var ownThread = new DriverThread();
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

    /// <summary>The window that the game is played in, or null while none is open.</summary>
    [Exposed] public static Window? Main { get; private set; }

    /// <summary>The picture changed its size; <see cref="Width"/> and <see cref="Height"/> are the new ones.</summary>
    public event Action? Resized;

    /// <summary>The player asked to close the window. It stays open until it is disposed.</summary>
    public event Action? CloseRequested;

    /// <summary>The window was minimised or restored, or gained or lost the keyboard.</summary>
    public event Action? StateChanged;

    /// <summary>In pixels, like everything that is drawn.</summary>
    public int Width { get; private set; }

    public int Height { get; private set; }

    /// <summary>Pixels for each unit in which the display server counts, which the mouse is reported in.</summary>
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

    /// <summary>Whether <see cref="Swap"/> waits for the display. Stays false where the display has no such moment.</summary>
    public bool VerticalSync
    {
        get
        {
            int interval;
            return hasDisplay && SDL_GL_GetSwapInterval(&interval) && interval != 0;
        }
        set => SDL_GL_SetSwapInterval(value ? 1 : 0);
    }

    internal SDL_DisplayID Display => SDL_GetDisplayForWindow(handle);

    /// <summary>Resizes the picture, in pixels.</summary>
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

    /// <summary>Shows what was drawn.</summary>
    public void Swap() => SDL_GL_SwapWindow(handle);

    /// <summary>Makes this window's context the one that is drawn in, on the calling thread.</summary>
    public void MakeCurrent() => Require(SDL_GL_MakeCurrent(handle, context), "The drawing context could not be taken up");

    /// <summary>Leaves the context to whichever thread takes it up next.</summary>
    internal void ReleaseContext() => SDL_GL_MakeCurrent(handle, null);

    /// <summary>Makes a context for other threads, which ends with this window; null where the driver has none to give.</summary>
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

    /// <summary>The address of an OpenGL function, or 0: what the drawing device is built from.</summary>
    public nint GetProcAddress(string name) => SDL_GL_GetProcAddress(name);

    /// <summary>Ends with the program, which is about to: the system takes all that the driver has. To take it from the driver crashes it when a thread of its own has only just begun.</summary>
    internal void Leave()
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

    /// <summary>Lets keys write characters; an input method shows its choices beside the given place.</summary>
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

    /// <summary>From the display server's units, counted from the top left, to pixels from the bottom left.</summary>
    internal Vector2 ToPixels(float x, float y)
    {
        float density = PixelDensity;
        return new Vector2(x * density, Height - (y * density));
    }

    /// <summary>Follows what the display server tells about this window.</summary>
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
        // What needs depth is drawn into pictures. A window without is filled faster where processors do it.
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 0);
    }

    private static SDL_Window* Create(string title, int width, int height) => SDL_CreateWindow(title, width, height,
        SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);

    /// <summary>Without a display, the picture keeps the size it was created with: a new window takes over the context.</summary>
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
