namespace Engine.Audio;

/// <summary>The playback of a clip in the mixer. The game sets volume, panning and speed; the mixer's thread renders it.</summary>
/// <remarks>
/// While a voice is free, the game sets it up. Then the mixer owns it until it has faded out: the game only sets volumes and speed, or releases it.
/// </remarks>
internal sealed class Voice
{
    private const int Free = 0, Playing = 1, FadingOut = 2;

    private int phase;
    private ClipStream? stream;
    private short[] samples = [];
    private bool isStereo;
    private bool loops;
    private int frameCount;
    private double rate;

    /// <summary>Volumes and speed set by the game. The mixer changes the volumes gradually over one buffer, to avoid clicks.</summary>
    private volatile float wantedLeft, wantedRight, wantedSpeed;

    private double position;
    private float left, right;

    public bool IsFree => Volatile.Read(ref phase) == Free;

    public void Begin(AudioClip clip, double seconds, bool repeats)
    {
        (stream, samples, isStereo, loops, frameCount, rate) = (clip.Open(), clip.Samples, clip.IsStereo, repeats, clip.FrameCount, clip.Rate);
        position = seconds * rate;
        // Fades in when it starts in the middle of a clip. From the beginning it starts at full volume: a fade would soften the attack of a footstep.
        (left, right) = seconds > 0 ? (0, 0) : (-1, -1);
        (wantedLeft, wantedRight, wantedSpeed) = (0, 0, 1);
        Volatile.Write(ref phase, Playing);
    }

    /// <summary>Sets volume factor, panning and speed factor.</summary>
    /// <param name="side">The panning: -1 is left, 1 is right.</param>
    public void Set(float gain, float side, float speed)
    {
        // Constant-power panning: the total power of both channels is the same for every direction.
        var (sin, cos) = MathF.SinCos((side + 1) * MathF.PI / 4);
        (wantedLeft, wantedRight, wantedSpeed) = (gain * cos, gain * sin, speed);
    }

    /// <summary>Fades out over one buffer, then frees the voice. The owner must call this once, even if the clip has ended.</summary>
    public void Release() => Interlocked.CompareExchange(ref phase, FadingOut, Playing);

    // ---- Mixer thread ----------------------------------------------------------------------------------------

    /// <summary>Adds the next samples of the voice to the mix, an interleaved stereo buffer.</summary>
    /// <param name="mixerRate">The sample rate of the mix in hertz.</param>
    public void AddTo(Span<float> buffer, int mixerRate)
    {
        int state = Volatile.Read(ref phase);
        if (state == Free) return;
        var (toLeft, toRight) = state == FadingOut ? (0, 0) : (wantedLeft, wantedRight);
        if (left < 0) (left, right) = (toLeft, toRight);
        int frames = buffer.Length / 2;
        float stepLeft = (toLeft - left) / frames, stepRight = (toRight - right) / frames;
        double step = wantedSpeed * rate / mixerRate;
        int first = Load(frames * step);
        for (int i = 0; i < frames; i++)
        {
            if (position >= frameCount)
            {
                // It stays in use until the game releases it, which would otherwise stop a later sound in the same voice.
                if (!loops || frameCount == 0) break;

                position %= frameCount;
                first = Load((frames - i) * step);
            }

            int at = (int)position - first;
            float fraction = (float)(position - first - at);
            int next = at + 1 < frameCount - first ? at + 1 : loops && stream is null ? 0 : at;
            left += stepLeft;
            right += stepRight;
            if (isStereo)
            {
                buffer[i * 2] += Between(samples[at * 2], samples[next * 2], fraction) * left;
                buffer[(i * 2) + 1] += Between(samples[(at * 2) + 1], samples[(next * 2) + 1], fraction) * right;
            }
            else
            {
                float value = Between(samples[at], samples[next], fraction);
                buffer[i * 2] += value * left;
                buffer[(i * 2) + 1] += value * right;
            }

            position += step;
        }

        if (state == FadingOut) Volatile.Write(ref phase, Free);
    }

    /// <summary>
    /// Decodes the next <paramref name="sampleFrames"/> of a streamed clip. Returns the position within the clip at which <see cref="samples"/>
    /// begins.
    /// </summary>
    private int Load(double sampleFrames)
    {
        if (stream is null) return 0;
        stream.Load(Math.Min((int)position, frameCount), (int)sampleFrames + 2);
        samples = stream.Samples;
        return stream.First;
    }

    private static float Between(short from, short to, float fraction) => (from + ((to - from) * fraction)) * (1f / 32768);
}
