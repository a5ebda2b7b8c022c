using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine.Audio;

/// <summary>Mixes the voices for the sound device, on a thread of its own.</summary>
internal static unsafe class Mixer
{
    /// <summary>The time between two checks of the queues, in milliseconds.</summary>
    private const int Interval = 3;

    private static Thread? thread;
    private static bool isStarted;
    private static volatile bool isStopping;

    /// <summary>The queue of most sounds: short, for a low latency.</summary>
    internal static MixerQueue Effects { get; } = new(0.016, 56);

    /// <summary>The queue of music and ambience. It outlasts the longest garbage collections, those of a scene change, which take up to 130 ms.</summary>
    private static MixerQueue Background { get; } = new(0.25, 8);

    /// <summary>Whether the mix has a consumer: the sound device, or a test.</summary>
    internal static bool IsHeard { get; set; }

    /// <summary>Opens the sound device on the first call, which takes some time. Without one, logs the reason, and the game is silent.</summary>
    public static void Start()
    {
        if (isStarted) return;
        isStarted = true;
        DisableLibraryOutput();
        // The sample frames that the device takes at a time. They are part of the latency, too.
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, "512"u8);
        if (Application.Options.Headless || !SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO) || !Effects.Open() || !Background.Open())
        {
            Log.Info($"The game has no sound: {(Application.Options.Headless ? "it runs without a display" : SDL_GetError())}.");
            return;
        }

        IsHeard = true;
        Application.Ended += Stop;
        thread = new Thread(Run) { Name = nameof(Mixer), IsBackground = true };
        thread.Start();
    }

    /// <summary>Plays a clip on a free voice, silently until <see cref="Voice.Set"/>. Returns null without a sound device or a free voice.</summary>
    /// <param name="start">The start position in the clip, in seconds.</param>
    /// <param name="isBackground">Whether the sound may be heard 0.25 s later, so that garbage collections don't interrupt it.</param>
    public static Voice? StartVoice(AudioClip clip, double start, bool loops, bool isBackground)
    {
        Start();
        var voice = IsHeard ? (isBackground ? Background : Effects).FindFreeVoice() : null;
        voice?.Begin(clip, start, loops);
        return voice;
    }

    /// <summary>Closes the sound device for good.</summary>
    internal static void Stop()
    {
        IsHeard = false;
        isStopping = true;
        thread?.Join();
        Effects.Close();
        Background.Close();
    }

    private static void Run()
    {
        SDL_SetCurrentThreadPriority(SDL_ThreadPriority.SDL_THREAD_PRIORITY_TIME_CRITICAL);
        while (!isStopping)
        {
            Effects.Refill();
            Background.Refill();
            Thread.Sleep(Interval);
        }
    }

    /// <summary>Disables the error output of the sound library, which fills the console when there is no sound card.</summary>
    private static void DisableLibraryOutput()
    {
        if (NativeLibrary.TryLoad("libasound.so.2", out nint library) && NativeLibrary.TryGetExport(library, "snd_lib_error_set_handler", out nint setHandler))
            _ = ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<void>, int>)setHandler)(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Ignore()
    {
    }
}
