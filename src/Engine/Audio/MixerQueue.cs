using SDL;
using static SDL.SDL3;

namespace Engine.Audio;

/// <summary>An audio buffer: mixes some of the voices ahead of the sound device, which adds up the stereo streams of all queues.</summary>
/// <remarks>
/// The thread of the sound device takes the samples without running managed code, so a garbage collection that is shorter than the queue
/// doesn't interrupt the sound.
/// </remarks>
/// <param name="seconds">The initial length of the queue, which is part of the latency of its sounds.</param>
/// <param name="voiceCount">The maximum number of voices at the same time.</param>
internal sealed unsafe class MixerQueue(double seconds, int voiceCount)
{
    private const int Rate = 48000;

    /// <summary>The size of a stereo sample in bytes.</summary>
    private const int FrameSize = 2 * sizeof(float);

    /// <summary>The seconds by which a queue grows after a buffer underrun, and the length from which it no longer grows.</summary>
    private const double Growth = 0.005, GrowthLimit = 0.1;

    /// <summary>The milliseconds without a change after which a queue that has grown shrinks by the part that was never needed meanwhile.</summary>
    private const int ShrinkInterval = 10_000;

    /// <summary>
    /// Settings of the compressor, which keeps several hits at once from getting too loud. Peaks above the threshold are reduced: with a strength of
    /// 1 to the threshold, with 0 not at all.
    /// </summary>
    private const float Threshold = 0.3f, Strength = 0.7f, ReleaseSeconds = 0.2f;

    private readonly Voice[] voices = [.. Enumerable.Range(0, voiceCount).Select(static _ => new Voice())];

    /// <summary>The buffer for the samples that are mixed at a time, up to 20 ms: interleaved stereo.</summary>
    private readonly float[] block = new float[Rate / 50 * 2];

    /// <summary>The peak level to which the compressor reacts: the recent maximum, which decays over <see cref="ReleaseSeconds"/>.</summary>
    private float envelope;

    private readonly double initialLength = seconds;
    private double length = seconds;
    private int collections;

    /// <summary>The least content of the queue since the last change of its length, in bytes, and the time of that change.</summary>
    private int leastQueued = int.MaxValue;
    private long changedAt;
    private SDL_AudioStream* stream;

    /// <summary>Opens the default sound device. Returns false if there is none.</summary>
    public bool Open()
    {
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Rate };
        stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, null, 0);
        if (stream == null) return false;
        Fill(0);
        return SDL_ResumeAudioStreamDevice(stream);
    }

    public void Close()
    {
        SDL_DestroyAudioStream(stream);
        stream = null;
    }

    public Voice? FindFreeVoice() => Array.Find(voices, static voice => voice.IsFree);

    // ---- Mixer thread ----------------------------------------------------------------------------------------

    /// <summary>Mixes until the queue has its full length.</summary>
    public void Refill()
    {
        int queued = SDL_GetAudioStreamQueued(stream);
        // Underruns by garbage collections don't count: they are rare, and a short interruption is better than a permanently higher latency.
        bool isInterrupted = collections != GC.CollectionCount(0);
        collections = GC.CollectionCount(0);
        if (!isInterrupted) AdaptLength(queued);
        Fill(queued);
    }

    private void AdaptLength(int queued)
    {
        long now = Environment.TickCount64;
        leastQueued = Math.Min(leastQueued, queued);
        if (queued == 0 && length < GrowthLimit) length += Growth;
        else if (now - changedAt < ShrinkInterval) return;
        else length = Math.Clamp(length - ((double)leastQueued / FrameSize / Rate) + Growth, initialLength, length);
        (leastQueued, changedAt) = (int.MaxValue, now);
    }

    private void Fill(int queued)
    {
        for (int missing = (int)(length * Rate) - (queued / FrameSize); missing > 0;)
        {
            var samples = block.AsSpan(0, Math.Min(missing * 2, block.Length));
            Mix(samples);
            fixed (float* first = samples) SDL_PutAudioStreamData(stream, (nint)first, samples.Length * sizeof(float));
            missing -= samples.Length / 2;
        }
    }

    /// <summary>Fills a buffer with the next samples of the mix, in interleaved stereo.</summary>
    internal void Mix(Span<float> into)
    {
        into.Clear();
        foreach (var voice in voices) voice.AddTo(into, Rate);
        Compress(into);
        foreach (ref float value in into) value = SoftClip(value);
    }

    private void Compress(Span<float> into)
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

    /// <summary>A soft limiter: levels above 0.7 approach 1 gradually instead of being clipped.</summary>
    private static float SoftClip(float value)
    {
        const float knee = 0.7f;
        float size = MathF.Abs(value);
        return size <= knee ? value : MathF.CopySign(knee + ((1 - knee) * MathF.Tanh((size - knee) / (1 - knee))), value);
    }
}
