using System.Diagnostics;
using System.Reflection;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine.Platform;

/// <summary>The running program: start, main loop and shutdown.</summary>
public static unsafe class Application
{
    /// <summary>
    /// Time limits for a shutdown requested by a signal like SIGTERM: for the current frame, and for everything after it. Then the
    /// process is killed.
    /// </summary>
    private static readonly TimeSpan longestFrame = TimeSpan.FromSeconds(4), longestEnd = TimeSpan.FromSeconds(20);

    /// <summary>Whether the program ends after this frame.</summary>
    internal static volatile bool QuitRequested;

    private static bool isScreenshotDue;
    private static bool isPresentDue;
    private static volatile int framesRun;

    static Application() => AppDomain.CurrentDomain.UnhandledException += static (_, failure) => Log.Exception((Exception)failure.ExceptionObject);

    /// <summary>The command-line options. Set by <see cref="Start"/>, or earlier if <see cref="ShowFailure"/> may be called before.</summary>
    public static LaunchOptions Options { get; set; } = new();

    /// <summary>The game's title for players.</summary>
    public static string Title { get; } = Assembly.GetEntryAssembly()?.GetCustomAttribute<AssemblyProductAttribute>()?.Product ?? AppDomain.CurrentDomain.FriendlyName;

    /// <summary>The program's version, like "4.0.0". Players see it, and the updater compares it with the newest one.</summary>
    public static string Version { get; set; } = Assembly.GetEntryAssembly()?.GetName().Version?.ToString(3) ?? "";

    /// <summary>Raised when the game has ended and all its objects are destroyed: the last chance to save something.</summary>
    public static event Action? Ended;

    /// <summary>Whether the window has the keyboard focus.</summary>
    public static bool IsFocused { get; private set; } = true;

    /// <summary>Whether the window is minimised. The game continues to run, as the server does.</summary>
    public static bool IsPaused { get; private set; }

    /// <summary>Writes the rendered frame to a PNG file. Set by the render pipeline.</summary>
    public static Action<string>? FramePicture { get; set; }

    /// <summary>
    /// Whether a frame is presented only just before the next one is rendered. With a software renderer, presenting blocks until every pixel
    /// is filled. Deferring it lets the game update the next frame meanwhile.
    /// </summary>
    internal static bool DefersPresent { get; set; }

    /// <summary>The text in the system's clipboard.</summary>
    public static string Clipboard
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    /// <summary>Applies the options and opens the window. Throws a <see cref="PlatformException"/> when the machine can't run the game.</summary>
    public static void Start(LaunchOptions options)
    {
        Options = options;
        isScreenshotDue = options.Shot is not null;
        QuitRequested = false;
        framesRun = 0;
        if (options.Quality is { } quality) Quality.Fix(quality);
        if (options.Headless) SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, "offscreen"u8, SDL_HintPriority.SDL_HINT_OVERRIDE);

        var window = new Window(Title, options.Width, options.Height) { VerticalSync = Quality.Current.VerticalSync };
        window.CloseRequested += QuitWithWindow;
        window.StateChanged += RaiseStateChanges;
        SystemEvents.QuitRequested += QuitWithSystem;
        GameLoop.Add(FramePhase.Present, Present);
        GameLoop.Add(FramePhase.BeforeRender, PresentPending);
    }

    /// <summary>Runs frames until the program is asked to quit, then shuts the game down.</summary>
    public static void Run()
    {
        RunUntil(static () => false);
        End();
    }

    /// <summary>Runs frames until a condition holds. Returns false when the program was asked to quit before.</summary>
    public static bool RunUntil(Func<bool> condition)
    {
        using var interrupt = QuitOn(PosixSignal.SIGINT);
        using var terminate = QuitOn(PosixSignal.SIGTERM);
        using var closeTerminal = QuitOn(PosixSignal.SIGHUP);
        var pacer = new FramePacer();
        while (!condition() && (!QuitRequested || isScreenshotDue))
        {
            GameLoop.RunFrame(pacer.WaitForNext(FindMaxFramesPerSecond()));
            if (++framesRun == Options.Frames) Quit("the number of frames in --frames has run");
        }

        return !QuitRequested;
    }

    /// <summary>Ends the program after this frame.</summary>
    /// <param name="reason">Why the program ends, for the log. Only the first reason is logged.</param>
    public static void Quit(string reason)
    {
        if (QuitRequested) return;
        QuitRequested = true;
        Log.Info($"The game quits: {reason}.");
    }

    /// <summary>Ends the program after this frame and restarts it with the same options.</summary>
    public static void Restart()
    {
        ProcessRestart.IsWanted = true;
        Quit("it restarts");
    }

    /// <summary>Opens a web page, file or folder in the player's default program for it. Logs a warning and returns false if that fails.</summary>
    public static bool OpenAddress(string address)
    {
        // Escaped here: the class Uri would take a "%41" in a path for an escape sequence.
        string target = Path.Exists(address) ? $"file://{string.Join('/', Path.GetFullPath(address).Split('/').Select(Uri.EscapeDataString))}" : address;
        if (Uri.TryCreate(target, UriKind.Absolute, out var uri) && SDL_OpenURL(uri.AbsoluteUri)) return true;
        Log.Warning($"\"{Secrets.WithoutQuery(address)}\" could not be opened.");
        return false;
    }

    /// <summary>Shows the player why the game can't continue: in the log, and in a message box unless the program runs headless.</summary>
    public static void ShowFailure(string message)
    {
        Log.Error(message);
        if (!Options.Headless) SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, Title, message, null);
    }

    private static void QuitWithWindow() => Quit("the window was closed");

    private static void QuitWithSystem() => Quit("the system asked for it");

    private static void Present()
    {
        bool isLast = QuitRequested || framesRun + 1 == Options.Frames;
        if (isLast && isScreenshotDue) TakeScreenshot(Options.Shot!);
        isPresentDue = true;
        if (!DefersPresent) PresentPending();
    }

    private static void PresentPending()
    {
        if (isPresentDue) Window.Main?.Swap();
        isPresentDue = false;
    }

    private static void TakeScreenshot(string path)
    {
        isScreenshotDue = false;
        if (FramePicture is null) Log.Error($"No screenshot was written to {path}: nothing renders frames.");
        else FramePicture(path);
    }

    /// <summary>Returns the maximum frame rate; 0 or less for no limit. Also adapts the vertical sync to it.</summary>
    private static double FindMaxFramesPerSecond()
    {
        if (Window.Main is not { VerticalSync: true } window) return Time.FrameCap;
        (double limit, window.RefreshesPerFrame) = FramePacer.AdaptToDisplay(Time.FrameCap, Screen.Resolution.RefreshRate);
        return limit;
    }

    private static void RaiseStateChanges()
    {
        var window = Window.Main!;
        if (window.IsMinimised != IsPaused)
        {
            IsPaused = window.IsMinimised;
            FrameHooks.RaisePauseChanged(IsPaused);
        }

        if (window.IsFocused != IsFocused)
        {
            IsFocused = window.IsFocused;
            FrameHooks.RaiseFocusChanged(IsFocused);
        }
    }

    private static PosixSignalRegistration QuitOn(PosixSignal signal) => PosixSignalRegistration.Create(signal, static context =>
    {
        // A second signal ends the program at once.
        context.Cancel = !QuitRequested;
        // Read before the program is asked to quit, since the current frame is still counted.
        int frame = framesRun;
        if (!QuitRequested) new Thread(() => KillIfBlocked(frame)) { IsBackground = true, Name = "End" }.Start();
        Quit($"the process received {context.Signal}");
    });

    /// <summary>A watchdog for a shutdown requested by a signal: kills the process if the main thread is blocked or takes too long to end.</summary>
    /// <param name="frame">The number of frames that had run at the time of the request.</param>
    private static void KillIfBlocked(int frame)
    {
        Thread.Sleep(longestFrame);
        if (framesRun != frame) Thread.Sleep(longestEnd);
        // The main thread may be blocked in the log itself. Then nothing more can be written.
        Task.Run(static () =>
        {
            Log.Error("The main thread is blocked and doesn't respond to the request to quit. The process is killed.");
            Log.CloseFile();
        }).Wait(TimeSpan.FromSeconds(1));
        Process.GetCurrentProcess().Kill();
    }

    private static void End()
    {
        FrameHooks.RunQuits();
        Scenes.DestroyAll();
        RaiseEnded();
        StoredSettings.Flush();
        Profiler.StopCapture();
        GameLoop.Remove(FramePhase.Present, Present);
        GameLoop.Remove(FramePhase.BeforeRender, PresentPending);
        SystemEvents.QuitRequested -= QuitWithSystem;
        Window.Main?.CloseForExit();
        Log.CloseFile();
    }

    private static void RaiseEnded()
    {
        try
        {
            Ended?.Invoke();
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
        }
    }
}
