using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine.Audio;

/// <summary>Records the microphone, in mono at 16 kHz.</summary>
public static unsafe class SoundRecorder
{
    private const int Rate = 16000;

    private static SDL_AudioStream* stream;

    public static bool IsRecording => stream != null;

    /// <summary>Starts recording. Returns false without a microphone, or without permission to use it.</summary>
    public static bool Start()
    {
        if (IsRecording) return true;
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) return false;
        var wanted = new SDL_AudioSpec { format = SDL_AUDIO_S16, channels = 1, freq = Rate };
        stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_RECORDING, &wanted, null, 0);
        if (stream != null) SDL_ResumeAudioStreamDevice(stream);
        else SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        return IsRecording;
    }

    /// <summary>Stops recording and returns the clip; null if no recording was running.</summary>
    public static AudioClip? Stop()
    {
        if (!IsRecording) return null;
        SDL_FlushAudioStream(stream);
        short[] samples = new short[SDL_GetAudioStreamAvailable(stream) / sizeof(short)];
        fixed (short* memory = samples) _ = SDL_GetAudioStreamData(stream, (nint)memory, samples.Length * sizeof(short));
        SDL_DestroyAudioStream(stream);
        stream = null;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        return new AudioClip(samples, Rate) { Name = "Recording" };
    }
}
