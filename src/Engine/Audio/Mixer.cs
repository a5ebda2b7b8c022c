using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine.Audio;

/// <summary>Mixes all voices into one stream for the sound device, on the device's own thread.</summary>
internal static unsafe class Mixer
{
    private const int Rate = 48000;

    /// <summary>More at once would be noise.</summary>
    private const int MostVoices = 64;

    /// <summary>All sounds together are held down from this strength on, by a share of each decibel, and let go soon after: a few blows at once don't roar.</summary>
    private const float Loud = 0.3f, Held = 0.7f, Release = 0.2f;

    private static readonly Voice[] voices = [.. Enumerable.Range(0, MostVoices).Select(static _ => new Voice())];

    /// <summary>How loud it was a moment ago.</summary>
    private static float crest;

    private static float[] stretch = new float[4096];
    private static SDL_AudioStream* stream;
    private static bool isStarted;

    /// <summary>Whether anybody takes what is mixed: the sound device does, and tests may.</summary>
    internal static bool IsHeard { get; set; }

    /// <summary>Opens the sound device once, which takes a moment.</summary>
    public static void Start()
    {
        if (isStarted) return;
        isStarted = true;
        SilenceComplaints();
        if (Application.Options.Headless || !SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            Log.Info($"The game is silent: {(Application.Options.Headless ? "it runs without a display" : SDL_GetError())}.");
            return;
        }

        var wanted = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Rate };
        stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &wanted, &Fill, 0);
        if (stream == null)
        {
            Log.Info($"The game is silent: {SDL_GetError()}.");
            return;
        }

        IsHeard = true;
        Application.Ended += Stop;
        SDL_ResumeAudioStreamDevice(stream);
    }

    /// <summary>A voice for a clip; null when nobody hears it, or no voice is left.</summary>
    /// <param name="place">In seconds from the start of the clip.</param>
    public static Voice? Take(AudioClip clip, double place, bool loops)
    {
        Start();
        if (!IsHeard) return null;
        foreach (var voice in voices)
        {
            if (!voice.IsFree) continue;
            voice.Begin(clip, place, loops);
            return voice;
        }

        return null;
    }

    /// <summary>Mixes the next moments: left, right, left, right.</summary>
    internal static void Mix(Span<float> into)
    {
        into.Clear();
        foreach (var voice in voices) voice.AddTo(into, Rate);
        HoldDown(into);
        foreach (ref float value in into) value = Soften(value);
    }

    private static void HoldDown(Span<float> into)
    {
        float fading = MathF.Exp(-1 / (Release * Rate));
        for (int i = 0; i + 1 < into.Length; i += 2)
        {
            crest = MathF.Max(MathF.Max(MathF.Abs(into[i]), MathF.Abs(into[i + 1])), crest * fading);
            if (crest <= Loud) continue;
            float gain = MathF.Pow(Loud / crest, Held);
            into[i] *= gain;
            into[i + 1] *= gain;
        }
    }

    /// <summary>Where there is no sound card, the system's sound library writes a page about it to the console. One line in the log is enough.</summary>
    private static void SilenceComplaints()
    {
        if (NativeLibrary.TryLoad("libasound.so.2", out nint library) && NativeLibrary.TryGetExport(library, "snd_lib_error_set_handler", out nint setHandler))
            _ = ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<void>, int>)setHandler)(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Ignore()
    {
    }

    private static void Stop()
    {
        IsHeard = false;
        SDL_DestroyAudioStream(stream);
        stream = null;
    }

    /// <summary>The device asks for more.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(nint userData, SDL_AudioStream* target, int needed, int total)
    {
        int count = needed / sizeof(float) & ~1;
        if (count <= 0) return;
        if (stretch.Length < count) stretch = new float[count];
        Mix(stretch.AsSpan(0, count));
        fixed (float* values = stretch) SDL_PutAudioStreamData(target, (nint)values, count * sizeof(float));
    }

    /// <summary>Bends what is too loud instead of cutting it off.</summary>
    private static float Soften(float value)
    {
        const float knee = 0.7f;
        float size = MathF.Abs(value);
        return size <= knee ? value : MathF.CopySign(knee + ((1 - knee) * MathF.Tanh((size - knee) / (1 - knee))), value);
    }
}
