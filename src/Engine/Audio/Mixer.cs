using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine.Audio;

/// <summary>Mixes all voices into one stereo stream, on the thread of the sound device.</summary>
internal static unsafe class Mixer
{
    private const int Rate = 48000;

    /// <summary>The maximum number of voices at the same time.</summary>
    private const int MaxVoices = 64;

    /// <summary>
    /// Settings of the compressor, which keeps several hits at once from getting too loud. Peaks above the threshold are reduced: with a strength of
    /// 1 to the threshold, with 0 not at all.
    /// </summary>
    private const float Threshold = 0.3f, Strength = 0.7f, ReleaseSeconds = 0.2f;

    private static readonly Voice[] voices = [.. Enumerable.Range(0, MaxVoices).Select(static _ => new Voice())];

    /// <summary>The peak level to which the compressor reacts: the recent maximum, which decays over <see cref="ReleaseSeconds"/>.</summary>
    private static float envelope;

    private static float[] buffer = new float[4096];
    private static SDL_AudioStream* stream;
    private static bool isStarted;

    /// <summary>Whether the mix has a consumer: the sound device, or a test.</summary>
    internal static bool IsHeard { get; set; }

    /// <summary>Opens the sound device on the first call, which takes some time. Without one, logs the reason, and the game is silent.</summary>
    public static void Start()
    {
        if (isStarted) return;
        isStarted = true;
        DisableLibraryOutput();
        if (Application.Options.Headless || !SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            Log.Info($"The game has no sound: {(Application.Options.Headless ? "it runs without a display" : SDL_GetError())}.");
            return;
        }

        var wanted = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Rate };
        stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &wanted, &Fill, 0);
        if (stream == null)
        {
            Log.Info($"The game has no sound: {SDL_GetError()}.");
            return;
        }

        IsHeard = true;
        Application.Ended += Stop;
        SDL_ResumeAudioStreamDevice(stream);
    }

    /// <summary>Plays a clip on a free voice, silently until <see cref="Voice.Set"/>. Returns null without a sound device or a free voice.</summary>
    /// <param name="start">The start position in the clip, in seconds.</param>
    public static Voice? StartVoice(AudioClip clip, double start, bool loops)
    {
        Start();
        if (!IsHeard) return null;
        foreach (var voice in voices)
        {
            if (!voice.IsFree) continue;
            voice.Begin(clip, start, loops);
            return voice;
        }

        return null;
    }

    /// <summary>Fills a buffer with the next samples of the mix, alternately left and right.</summary>
    internal static void Mix(Span<float> into)
    {
        into.Clear();
        foreach (var voice in voices) voice.AddTo(into, Rate);
        Compress(into);
        foreach (ref float value in into) value = SoftClip(value);
    }

    private static void Compress(Span<float> into)
    {
        float fading = MathF.Exp(-1 / (ReleaseSeconds * Rate));
        for (int i = 0; i + 1 < into.Length; i += 2)
        {
            envelope = MathF.Max(MathF.Max(MathF.Abs(into[i]), MathF.Abs(into[i + 1])), envelope * fading);
            if (envelope <= Threshold) continue;
            float gain = MathF.Pow(Threshold / envelope, Strength);
            into[i] *= gain;
            into[i + 1] *= gain;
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

    /// <summary>Closes the sound device for good.</summary>
    internal static void Stop()
    {
        IsHeard = false;
        SDL_DestroyAudioStream(stream);
        stream = null;
    }

    /// <summary>The callback of the sound device, on its own thread: mixes and delivers <paramref name="needed"/> bytes of samples.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(nint userData, SDL_AudioStream* target, int needed, int total)
    {
        int count = needed / sizeof(float) & ~1;
        if (count <= 0) return;
        if (buffer.Length < count) buffer = new float[count];
        Mix(buffer.AsSpan(0, count));
        fixed (float* values = buffer) SDL_PutAudioStreamData(target, (nint)values, count * sizeof(float));
    }

    /// <summary>A soft limiter: levels above 0.7 approach 1 gradually instead of being clipped.</summary>
    private static float SoftClip(float value)
    {
        const float knee = 0.7f;
        float size = MathF.Abs(value);
        return size <= knee ? value : MathF.CopySign(knee + ((1 - knee) * MathF.Tanh((size - knee) / (1 - knee))), value);
    }
}
