/*
 * Sums one buzzing voice per wing, filters the mix and loops it. Each voice lasts for Length plus
 * the fade that Loop receives.
 */
using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>The humming of many small wings: tones with similar frequencies, each with its own swell.</summary>
public sealed class Humming : Recipe<AudioClip>
{
    public float Length = 6;
    public int Wings = 14;
    public float Pitch = 215;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        const float fade = 0.8f;
        var dice = new SeededRandom(Seed);
        var all = new SoundBuilder(Length + fade);
        for (int i = 0; i < Wings; i++)
        {
            // A different seed for each wing keeps the voices from swelling together.
            var way = new Swell(Seed + i, Length);
            float pitch = Pitch * dice.Between(0.88f, 1.14f), phase = dice.Between(0, MathF.Tau), sway = dice.Between(2f, 5f);
            // The function returns a phase in radians, not a frequency; the sine term bends the
            // pitch by at most 0.64 Hz, at a sway of 5.
            all.Add(new SoundBuilder(Length + fade).Buzz(time => (MathF.Tau * pitch * time) + (0.8f * MathF.Sin((sway * time) + phase)) + phase)
                .ApplyEnvelope(time => 0.15f + MathF.Pow(way.At(time, 1.2f), 2)));
        }

        return all.HighPass(140).LowPass(2400).Loop(fade).ToClip(0.3f);
    }
}
