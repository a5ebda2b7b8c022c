using System.Diagnostics;
using System.Reflection;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine.Platform;

/// <summary>The running program: its window, its frames, and its end.</summary>
public static unsafe class Application
{
    /// <summary>So long the frame that is under way may take when the system ends the program, and all that follows it.</summary>
    private static readonly TimeSpan longestFrame = TimeSpan.FromSeconds(4), longestEnd = TimeSpan.FromSeconds(20);

    /// <summary>The program ends after this frame.</summary>
    internal static volatile bool QuitRequested;

    private static bool pictureIsDue;
    private static bool isUnseen;
    private static volatile int framesRun;

    static Application() => AppDomain.CurrentDomain.UnhandledException += static (_, failure) => Log.Exception((Exception)failure.ExceptionObject);

    /// <summary>Set at the start. Whoever has something to say before it can set them already.</summary>
    public static LaunchOptions Options { get; set; } = new();

    /// <summary>The name of the game as players read it.</summary>
    public static string Title { get; } = Assembly.GetEntryAssembly()?.GetCustomAttribute<AssemblyProductAttribute>()?.Product ?? AppDomain.CurrentDomain.FriendlyName;

    /// <summary>What the player sees as the program's version.</summary>
    public static string Version { get; set; } = Assembly.GetEntryAssembly()?.GetName().Version?.ToString(3) ?? "";

    /// <summary>The game is over and all its objects are gone: the last moment to save something.</summary>
    public static event Action? Ended;

    /// <summary>False while another window has the keyboard.</summary>
    public static bool IsFocused { get; private set; } = true;

    /// <summary>True while the window is minimised. The game runs on: the server does so too.</summary>
    public static bool IsPaused { get; private set; }

    /// <summary>Writes the finished picture of a frame to a PNG file. Whoever draws the frames sets it.</summary>
    public static Action<string>? FramePicture { get; set; }

    /// <summary>
    /// Whether a picture is shown only when the next one is about to be drawn. A software renderer has the game wait there
    /// until every pixel is filled: until then the game goes on with the next frame.
    /// </summary>
    internal static bool ShowsLate { get; set; }

    /// <summary>What the player copied last. Setting it copies.</summary>
    public static string Clipboard
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    /// <summary>Opens the window. Throws a <see cref="PlatformException"/> when the machine can't show the game.</summary>
    public static void Start(LaunchOptions options)
    {
        Options = options;
        pictureIsDue = options.Shot is not null;
        QuitRequested = false;
        framesRun = 0;
        if (options.Quality is { } quality) Quality.Fix(quality);
        if (options.Headless) SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, "offscreen"u8, SDL_HintPriority.SDL_HINT_OVERRIDE);

        var window = new Window(Title, options.Width, options.Height) { VerticalSync = Quality.Current.VerticalSync };
        window.CloseRequested += Quit;
        window.StateChanged += TellState;
        SystemEvents.QuitRequested += Quit;
        GameLoop.Add(FramePhase.Present, Present);
        GameLoop.Add(FramePhase.BeforeRender, ShowPicture);
    }

    /// <summary>Runs frames until something asks to quit, then ends the game in order.</summary>
    public static void Run()
    {
        RunUntil(static () => false);
        End();
    }

    /// <summary>Runs frames until something is so. False when something asked to quit before.</summary>
    public static bool RunUntil(Func<bool> isSo)
    {
        using var interrupt = QuitOn(PosixSignal.SIGINT);
        using var terminate = QuitOn(PosixSignal.SIGTERM);
        using var closeTerminal = QuitOn(PosixSignal.SIGHUP);
        var pacer = new FramePacer();
        while (!isSo() && (!QuitRequested || pictureIsDue))
        {
            GameLoop.RunFrame(pacer.WaitForNext(MostFramesPerSecond()));
            if (++framesRun == Options.Frames) Quit();
        }

        return !QuitRequested;
    }

    /// <summary>Ends the program after this frame.</summary>
    public static void Quit() => QuitRequested = true;

    /// <summary>Ends the program after this frame and starts it anew, with the same options.</summary>
    public static void Restart()
    {
        ProcessRestart.IsWanted = true;
        Quit();
    }

    /// <summary>Opens a web page, or a file or folder, in the program that the player uses for it.</summary>
    public static bool OpenAddress(string address)
    {
        string target = Path.Exists(address) ? new Uri(Path.GetFullPath(address)).AbsoluteUri : address;
        if (Uri.TryCreate(target, UriKind.Absolute, out var uri) && SDL_OpenURL(uri.AbsoluteUri)) return true;
        Log.Warning($"\"{Secrets.WithoutQuery(address)}\" could not be opened.");
        return false;
    }

    /// <summary>Says why the game can't go on, where the player will see it: in the console, and in a window if there is a display.</summary>
    public static void ShowFailure(string message)
    {
        Log.Error(message);
        if (!Options.Headless) SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, Title, message, null);
    }

    private static void Present()
    {
        bool isLast = QuitRequested || framesRun + 1 == Options.Frames;
        if (isLast && pictureIsDue) TakePicture(Options.Shot!);
        isUnseen = true;
        if (!ShowsLate) ShowPicture();
    }

    private static void ShowPicture()
    {
        if (isUnseen) Window.Main?.Swap();
        isUnseen = false;
    }

    private static void TakePicture(string path)
    {
        pictureIsDue = false;
        if (FramePicture is null) Log.Error($"No picture was written to {path}: nothing draws the frames.");
        else FramePicture(path);
    }

    /// <summary>
    /// A display that sets the pace itself may be a little faster than its name says. The cap leaves it that room,
    /// or the two rhythms would drift against each other and skip a picture now and then.
    /// </summary>
    private static double MostFramesPerSecond() => Window.Main is { VerticalSync: true } ? Time.FrameCap * 1.005 : Time.FrameCap;

    private static void TellState()
    {
        var window = Window.Main!;
        if (window.IsMinimised != IsPaused)
        {
            IsPaused = window.IsMinimised;
            FrameHooks.TellPause(IsPaused);
        }

        if (window.IsFocused != IsFocused)
        {
            IsFocused = window.IsFocused;
            FrameHooks.TellFocus(IsFocused);
        }
    }

    private static PosixSignalRegistration QuitOn(PosixSignal signal) => PosixSignalRegistration.Create(signal, static context =>
    {
        // Whoever asks twice does not want to wait.
        context.Cancel = !QuitRequested;
        // Counted before the program is told to end: the frame that is under way is still to come.
        int frame = framesRun;
        if (!QuitRequested) new Thread(() => EndWithoutMainThread(frame)) { IsBackground = true, Name = "End" }.Start();
        Quit();
    });

    /// <summary>The main thread may stand still, and never hear that the program is to end.</summary>
    /// <param name="frame">How many frames had run when it was asked to.</param>
    private static void EndWithoutMainThread(int frame)
    {
        Thread.Sleep(longestFrame);
        if (framesRun != frame) Thread.Sleep(longestEnd);
        // The main thread may stand still in the log itself: then there is nothing more to be written.
        Task.Run(static () =>
        {
            Log.Error("The program was to end, and ends now without its main thread, which stands still.");
            Log.CloseFile();
        }).Wait(TimeSpan.FromSeconds(1));
        Process.GetCurrentProcess().Kill();
    }

    private static void End()
    {
        FrameHooks.RunQuits();
        Scenes.DestroyAll();
        TellEnd();
        StoredSettings.Flush();
        Profiler.StopCapture();
        GameLoop.Remove(FramePhase.Present, Present);
        GameLoop.Remove(FramePhase.BeforeRender, ShowPicture);
        SystemEvents.QuitRequested -= Quit;
        Window.Main?.Leave();
        Log.CloseFile();
    }

    private static void TellEnd()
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
