using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>Running water: a soft rush with bubbles. With few bubbles and much swell it is the shore of a lake.</summary>
public sealed class RunningWater : Recipe<AudioClip>
{
    public float Length = 9;

    /// <summary>Bubbles per second.</summary>
    public float Bubbles = 55;

    /// <summary>Volume of the rush relative to the bubbles.</summary>
    public float Rush = 0.5f;

    /// <summary>Depth of the slow changes in the rush's volume, from 0 to 1.</summary>
    public float Swell;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        const float fade = 1;
        var dice = new SeededRandom(Seed);
        var waves = new Crafts.Sounds.Swell(Seed, Length);
        var rush = new SoundBuilder(Length + fade).Noise(dice).HighPass(250).LowPass(2600).BandPass(900, 0.35f)
            .ApplyEnvelope(time => 1 - Swell + (Swell * MathF.Pow(waves.At(time, 3.5f), 2) * 2)).Loop(fade);
        var water = new SoundBuilder(rush.Length).Add(rush, strength: Rush);
        for (int i = 0; i < Bubbles * rush.Length; i++)
        {
            // Small bubbles ring high and short, and each rises a little in pitch.
            float size = MathF.Pow(dice.Between(0f, 1), 2.2f);
            var bubble = new SoundBuilder(0.12f).Ring(0, Mathx.Lerp(2100, 420, size) * dice.Between(0.9f, 1.1f), 1, Mathx.Lerp(0.014f, 0.045f, size), dice.Between(0.1f, 0.5f));
            water.Add(bubble, dice.Between(0, rush.Length), dice.Between(0.03f, 0.16f) * Mathx.Lerp(0.5f, 1, size));
        }

        return water.LowPass(4200).ToClip(0.4f);
    }
}
