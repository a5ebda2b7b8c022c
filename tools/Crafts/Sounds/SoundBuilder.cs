using Crafts.Shapes;
using Engine.Audio;

namespace Crafts.Sounds;

/// <summary>Synthesizes sounds from tones and noise. Filters and effects change the whole sound so far.</summary>
public sealed class SoundBuilder(float seconds, int rate = 32000)
{
    private readonly float[] values = new float[(int)(seconds * rate)];

    public float Length => seconds;

    // ---- Sources ---------------------------------------------------------------------------------------------

    /// <summary>Adds white noise.</summary>
    public SoundBuilder Noise(SeededRandom dice, float strength = 1)
    {
        for (int i = 0; i < values.Length; i++) values[i] += dice.Between(-strength, strength);
        return this;
    }

    /// <summary>Adds a tone that decays, as of a struck object.</summary>
    /// <param name="fall">Decay time in seconds, after which little of the tone is left.</param>
    /// <param name="glide">The rise of the frequency during the decay time, as a fraction of its start value.</param>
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

    /// <summary>Adds a tone with overtones. The function returns its phase in radians for a time in seconds.</summary>
    public SoundBuilder Buzz(Func<float, float> turn)
    {
        for (int i = 0; i < values.Length; i++)
        {
            float at = turn(i / (float)rate);
            values[i] += MathF.Sin(at) + (0.6f * MathF.Sin(2 * at)) + (0.35f * MathF.Sin(3 * at));
        }

        return this;
    }

    /// <summary>Mixes in another sound of the same sample rate, from a time in seconds on. What exceeds the end continues at the start.</summary>
    public SoundBuilder Add(SoundBuilder other, float start = 0, float strength = 1)
    {
        int from = (int)(start * rate);
        for (int i = 0; i < other.values.Length; i++) values[(from + i) % values.Length] += other.values[i] * strength;
        return this;
    }

    // ---- Changes ---------------------------------------------------------------------------------------------

    /// <summary>Multiplies the volume by an envelope, a function of the time in seconds.</summary>
    public SoundBuilder ApplyEnvelope(Func<float, float> strength)
    {
        for (int i = 0; i < values.Length; i++) values[i] *= strength(i / (float)rate);
        return this;
    }

    /// <summary>Applies a band-pass filter. Its frequency is a function of the time in seconds; a low sharpness makes the band wider.</summary>
    public SoundBuilder BandPass(Func<float, float> frequency, float sharpness) => Filter(frequency, sharpness, static (_, band, _) => band);

    public SoundBuilder BandPass(float frequency, float sharpness) => BandPass(_ => frequency, sharpness);

    public SoundBuilder LowPass(float frequency) => Filter(_ => frequency, 0.7f, static (low, _, _) => low);

    public SoundBuilder HighPass(float frequency) => Filter(_ => frequency, 0.7f, static (_, _, high) => high);

    /// <summary>Normalizes the volume, and compresses the dynamic range by soft clipping: quiet parts get louder relative to the peaks.</summary>
    /// <param name="amount">The gain before clipping; 1 compresses only a little.</param>
    public SoundBuilder Compress(float amount)
    {
        float most = MathF.Max(values.Max(MathF.Abs), 1e-6f);
        for (int i = 0; i < values.Length; i++) values[i] = MathF.Tanh(values[i] / most * amount);
        return this;
    }

    /// <summary>Returns a new sound that loops seamlessly: its end is cross-faded into its start.</summary>
    /// <param name="fade">The length of the cross-fade, in seconds. The new sound is shorter by that time.</param>
    public SoundBuilder Loop(float fade)
    {
        int count = (int)(fade * rate);
        var looped = new SoundBuilder(seconds - fade, rate);
        Array.Copy(values, looped.values, looped.values.Length);
        for (int i = 0; i < count; i++)
        {
            // An equal-power cross-fade, as the two sides are uncorrelated.
            var (sin, cos) = MathF.SinCos(i / (float)count * MathF.PI / 2);
            looped.values[i] = (values[i] * sin) + (values[looped.values.Length + i] * cos);
        }

        return looped;
    }

    /// <summary>Creates the clip, scaled so that its loudest sample is at the given peak, from 0 to 1.</summary>
    public AudioClip ToClip(float peak = 0.5f)
    {
        float most = MathF.Max(values.Max(MathF.Abs), 1e-6f);
        return new AudioClip(Array.ConvertAll(values, value => (short)(value / most * peak * short.MaxValue)), rate);
    }

    /// <summary>Applies a state variable filter.</summary>
    /// <param name="choose">Returns the result from the low-pass, band-pass and high-pass outputs.</param>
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
