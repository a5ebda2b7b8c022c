using Crafts.Shapes;
using Engine.Audio;

namespace Crafts.Sounds;

/// <summary>Builds sounds out of tones and noise. Every call works on all that there is so far, and answers the builder.</summary>
public sealed class SoundBuilder(float seconds, int rate = 32000)
{
    private readonly float[] values = new float[(int)(seconds * rate)];

    public float Length => seconds;

    // ---- Sources ---------------------------------------------------------------------------------------------

    /// <summary>Adds noise in which all heights are equally strong.</summary>
    public SoundBuilder Noise(Dice dice, float strength = 1)
    {
        for (int i = 0; i < values.Length; i++) values[i] += dice.Between(-strength, strength);
        return this;
    }

    /// <summary>Adds a tone that dies away, like something that was struck.</summary>
    /// <param name="fall">Seconds until little is left of it.</param>
    /// <param name="glide">The share of its height that it gains on the way.</param>
    public SoundBuilder Ring(float start, float frequency, float strength, float fall, float glide = 0)
    {
        int from = (int)(start * rate), count = (int)(fall * 2.5f * rate);
        float phase = 0;
        for (int i = 0; i < count && from + i < values.Length; i++)
        {
            float time = i / (float)rate;
            phase += MathF.Tau * frequency * (1 + (glide * time / fall)) / rate;
            values[from + i] += MathF.Sin(phase) * strength * MathF.Exp(-3 * time / fall) * MathF.Min(1, time * 700);
        }

        return this;
    }

    /// <summary>Adds a buzzing tone, whose turn in radians the function gives for each moment in seconds.</summary>
    public SoundBuilder Buzz(Func<float, float> turn)
    {
        for (int i = 0; i < values.Length; i++)
        {
            float at = turn(i / (float)rate);
            values[i] += MathF.Sin(at) + (0.6f * MathF.Sin(2 * at)) + (0.35f * MathF.Sin(3 * at));
        }

        return this;
    }

    /// <summary>Mixes another sound in, from a moment on. What reaches past the end goes on at the start.</summary>
    public SoundBuilder Add(SoundBuilder other, float start = 0, float strength = 1)
    {
        int from = (int)(start * rate);
        for (int i = 0; i < other.values.Length; i++) values[(from + i) % values.Length] += other.values[i] * strength;
        return this;
    }

    // ---- Changes ---------------------------------------------------------------------------------------------

    /// <summary>Makes it as loud as the function says for each moment in seconds.</summary>
    public SoundBuilder Shape(Func<float, float> strength)
    {
        for (int i = 0; i < values.Length; i++) values[i] *= strength(i / (float)rate);
        return this;
    }

    /// <summary>Keeps what is near a height, which may change over time. A low sharpness lets more of the neighbours through.</summary>
    public SoundBuilder Band(Func<float, float> frequency, float sharpness) => Filter(frequency, sharpness, static (_, band, _) => band);

    public SoundBuilder Band(float frequency, float sharpness) => Band(_ => frequency, sharpness);

    /// <summary>Takes away what is higher.</summary>
    public SoundBuilder Low(float frequency) => Filter(_ => frequency, 0.7f, static (low, _, _) => low);

    /// <summary>Takes away what is lower.</summary>
    public SoundBuilder High(float frequency) => Filter(_ => frequency, 0.7f, static (_, _, high) => high);

    /// <summary>Presses the peaks down, so that the rest is louder against them.</summary>
    /// <param name="amount">How far the loudest moment is pressed; 1 hardly at all.</param>
    public SoundBuilder Press(float amount)
    {
        float most = MathF.Max(values.Max(MathF.Abs), 1e-6f);
        for (int i = 0; i < values.Length; i++) values[i] = MathF.Tanh(values[i] / most * amount);
        return this;
    }

    /// <summary>Lets it fade into its own beginning, so that it can go round without a seam. It gets shorter by the fade.</summary>
    public SoundBuilder Loop(float fade)
    {
        int count = (int)(fade * rate);
        var looped = new SoundBuilder(seconds - fade, rate);
        Array.Copy(values, looped.values, looped.values.Length);
        for (int i = 0; i < count; i++)
        {
            // Noise adds up by its power, so the two sides do too.
            var (sin, cos) = MathF.SinCos(i / (float)count * MathF.PI / 2);
            looped.values[i] = (values[i] * sin) + (values[looped.values.Length + i] * cos);
        }

        return looped;
    }

    /// <summary>Makes the loudest moment so strong, 0 to 1.</summary>
    public AudioClip ToClip(float peak = 0.5f)
    {
        float most = MathF.Max(values.Max(MathF.Abs), 1e-6f);
        return new AudioClip(Array.ConvertAll(values, value => (short)(value / most * peak * short.MaxValue)), rate);
    }

    /// <summary>A filter that splits the sound into what is below, around and above a height.</summary>
    private SoundBuilder Filter(Func<float, float> frequency, float sharpness, Func<float, float, float, float> choose)
    {
        float low = 0, band = 0;
        for (int i = 0; i < values.Length; i++)
        {
            float step = MathF.Tan(MathF.PI * Math.Clamp(frequency(i / (float)rate), 10, rate * 0.45f) / rate), damping = 1 / sharpness;
            float high = (values[i] - ((damping + step) * band) - low) / (1 + (step * (step + damping)));
            float middle = (step * high) + band, deep = (step * middle) + low;
            band = (step * high) + middle;
            low = (step * middle) + deep;
            values[i] = choose(deep, middle, high);
        }

        return this;
    }
}
