/*
 * Mixes two filtered noises, a low one for air and a high one for leaves, that both follow the
 * same gusts, then loops the mix.
 */
using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>Wind with gusts, in which leaves rustle.</summary>
public sealed class Wind : Recipe<AudioClip>
{
    public float Length = 14;

    /// <summary>Volume of the rustling leaves relative to the wind.</summary>
    public float Leaves = 0.35f;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        const float fade = 1.5f;
        var gusts = new Swell(Seed, Length);
        var air = new SoundBuilder(Length + fade).Noise(new SeededRandom(Seed)).LowPass(900).BandPass(time => 170 + (260 * gusts.At(time, 5)), 0.7f).ApplyEnvelope(time => 0.35f + gusts.At(time, 5));
        // The rustle trails the air by 0.4 s and grows with the square of the gust: 0.5 gives
        // 0.25. Seed + 1 keeps the two noises different.
        var rustle = new SoundBuilder(Length + fade).Noise(new SeededRandom(Seed + 1)).HighPass(1800).LowPass(5200)
            .ApplyEnvelope(time => MathF.Pow(gusts.At(time - 0.4f, 5), 2) * (0.5f + (0.5f * gusts.At(time + 3, 0.35f))));
        return air.Add(rustle, strength: Leaves * 0.35f).Loop(fade).ToClip(0.35f);
    }
}
