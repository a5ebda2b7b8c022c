namespace Engine.Audio;

/// <summary>A clip as the mixer plays it. The game says how loud, from where and how fast; the mixer's thread does the rest.</summary>
/// <remarks>
/// Each field is written by one side only, except for <see cref="phase"/>, which hands the voice over: the game takes free ones and
/// lets go of them, the mixer sets them free when they have gone silent.
/// </remarks>
internal sealed class Voice
{
    private const int Free = 0, Speaking = 1, Leaving = 2;

    private int phase;
    private ClipStream? stream;
    private short[] samples = [];
    private bool isStereo;
    private bool loops;
    private int frameCount;
    private double rate;

    /// <summary>What the game wants; the mixer goes there within one stretch, so that nothing clicks.</summary>
    private volatile float wantedLeft, wantedRight, wantedSpeed;

    private double place;
    private float left, right;

    public bool IsFree => Volatile.Read(ref phase) == Free;

    public void Begin(AudioClip clip, double seconds, bool repeats)
    {
        (stream, samples, isStereo, loops, frameCount, rate) = (clip.Open(), clip.Samples, clip.IsStereo, repeats, clip.FrameCount, clip.Rate);
        place = seconds * rate;
        // In the middle of a sound it comes in softly. From its beginning it is as loud as it is wanted: a fade would blunt the knock of a step.
        (left, right) = seconds > 0 ? (0, 0) : (-1, -1);
        (wantedLeft, wantedRight, wantedSpeed) = (0, 0, 1);
        Volatile.Write(ref phase, Speaking);
    }

    /// <param name="side">-1 for the left, 1 for the right.</param>
    public void Set(float gain, float side, float speed)
    {
        // Both sides together stay equally strong wherever the sound is.
        var (sin, cos) = MathF.SinCos((side + 1) * MathF.PI / 4);
        (wantedLeft, wantedRight, wantedSpeed) = (gain * cos, gain * sin, speed);
    }

    /// <summary>Fades within a moment and is free again. Whoever took the voice says this once, also when the clip is over.</summary>
    public void Leave() => Interlocked.CompareExchange(ref phase, Leaving, Speaking);

    // ---- The mixer's side ------------------------------------------------------------------------------------

    /// <summary>Adds the next moments to a stretch of left and right values.</summary>
    public void AddTo(Span<float> stretch, int mixerRate)
    {
        int state = Volatile.Read(ref phase);
        if (state == Free) return;
        var (toLeft, toRight) = state == Leaving ? (0, 0) : (wantedLeft, wantedRight);
        if (left < 0) (left, right) = (toLeft, toRight);
        int frames = stretch.Length / 2;
        float stepLeft = (toLeft - left) / frames, stepRight = (toRight - right) / frames;
        double step = wantedSpeed * rate / mixerRate;
        int first = Load(frames * step);
        for (int i = 0; i < frames; i++)
        {
            if (place >= frameCount)
            {
                // It stays taken until the game lets go of it: another sound would lose it to this one.
                if (!loops || frameCount == 0) break;

                place %= frameCount;
                first = Load((frames - i) * step);
            }

            int at = (int)place - first;
            float part = (float)(place - first - at);
            int next = at + 1 < frameCount - first ? at + 1 : loops && stream is null ? 0 : at;
            left += stepLeft;
            right += stepRight;
            if (isStereo)
            {
                stretch[i * 2] += Between(samples[at * 2], samples[next * 2], part) * left;
                stretch[(i * 2) + 1] += Between(samples[(at * 2) + 1], samples[(next * 2) + 1], part) * right;
            }
            else
            {
                float value = Between(samples[at], samples[next], part);
                stretch[i * 2] += value * left;
                stretch[(i * 2) + 1] += value * right;
            }

            place += step;
        }

        if (state == Leaving) Volatile.Write(ref phase, Free);
    }

    /// <summary>Has the next moments of a long piece ready, and tells at which one <see cref="samples"/> begin.</summary>
    private int Load(double moments)
    {
        if (stream is null) return 0;
        stream.Load(Math.Min((int)place, frameCount), (int)moments + 2);
        samples = stream.Samples;
        return stream.First;
    }

    private static float Between(short from, short to, float part) => (from + ((to - from) * part)) * (1f / 32768);
}
