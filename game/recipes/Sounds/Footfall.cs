using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>The ground types that have footstep sounds of their own.</summary>
public enum Flooring
{
    Grass,
    Wood,
    Stone,
    Water,
}

/// <summary>The footstep of a boot: the heel, then the sole.</summary>
public sealed class Footfall : Recipe<AudioClip>
{
    public Flooring On;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        var dice = new SeededRandom((Seed * 10) + (int)On);
        float roll = dice.Between(0.07f, 0.1f);
        return On switch
        {
            Flooring.Grass => Grass(dice, roll).Compress(1.5f).ToClip(0.26f),
            Flooring.Wood => Wood(dice, roll).Compress(2).ToClip(0.34f),
            Flooring.Water => Water(dice).Compress(1.3f).ToClip(0.26f),
            _ => Stone(dice, roll).Compress(4).ToClip(0.3f),
        };
    }

    /// <summary>Builds a step on grass: rustling blades over a dull thud.</summary>
    /// <param name="roll">Seconds from the heel to the sole.</param>
    private static SoundBuilder Grass(SeededRandom dice, float roll)
    {
        var brush = new SoundBuilder(0.32f).Noise(dice).HighPass(900).LowPass(4500)
            .ApplyEnvelope(time => Hit(time, 0.02f, 0.05f) + (0.8f * Hit(time - roll, 0.03f, 0.06f)));
        return new SoundBuilder(0.32f).Noise(dice).LowPass(150)
            .ApplyEnvelope(static time => 3 * Hit(time, 0.006f, 0.045f))
            .Add(brush, strength: dice.Between(0.35f, 0.5f));
    }

    /// <summary>Builds a step on wood: a board that resonates at a few frequencies.</summary>
    /// <param name="roll">Seconds from the heel to the sole.</param>
    private static SoundBuilder Wood(SeededRandom dice, float roll)
    {
        float height = dice.Between(0.9f, 1.12f);
        var knock = new SoundBuilder(0.4f).Noise(dice, 0.25f).BandPass(700, 0.8f)
            .ApplyEnvelope(time => Hit(time, 0.002f, 0.02f) + (0.4f * Hit(time - roll, 0.006f, 0.025f)));
        foreach (var (tone, strength, fall) in (ReadOnlySpan<(float, float, float)>)[(112, 0.7f, 0.09f), (197, 0.5f, 0.07f), (331, 0.24f, 0.045f), (523, 0.1f, 0.03f)])
        {
            knock.Ring(0, tone * height, strength, fall);
            knock.Ring(roll, tone * height * 1.03f, strength * 0.35f, fall * 0.8f);
        }

        return knock.LowPass(2600);
    }

    /// <summary>Builds a step on stone: a short hard click with grit under the sole.</summary>
    /// <param name="roll">Seconds from the heel to the sole; the grit starts halfway.</param>
    private static SoundBuilder Stone(SeededRandom dice, float roll)
    {
        var grit = new SoundBuilder(0.3f).Noise(dice).BandPass(2900, 0.7f)
            .ApplyEnvelope(time => 0.5f * Hit(time - (roll * 0.5f), 0.02f, 0.06f) * (0.4f + (0.6f * MathF.Abs(MathF.Sin(time * 900)))));
        return new SoundBuilder(0.3f).Noise(dice).BandPass(1300, 1.2f)
            .ApplyEnvelope(time => Hit(time, 0.0015f, 0.024f) + (0.35f * Hit(time - roll, 0.004f, 0.02f)))
            .Ring(0, 135 * dice.Between(0.9f, 1.1f), 0.5f, 0.07f)
            .Add(grit, strength: 0.6f)
            .LowPass(4200);
    }

    /// <summary>Builds a step in water: a splash, followed by drops.</summary>
    private static SoundBuilder Water(SeededRandom dice)
    {
        float height = dice.Between(0.85f, 1.15f);
        var all = new SoundBuilder(0.5f).Noise(dice).BandPass(time => (420 + (1500 * time)) * height, 0.6f).ApplyEnvelope(static time => Hit(time, 0.03f, 0.09f));
        for (int i = 0; i < 7; i++)
        {
            float start = dice.Between(0.06f, 0.34f);
            all.Ring(start, dice.Between(650f, 1700f), dice.Between(0.04f, 0.14f), 0.035f, glide: 0.5f);
        }

        return all;
    }

    /// <summary>Returns the volume of a sound by the time since its start, its attack time and its decay time, all in seconds.</summary>
    private static float Hit(float time, float rise, float fall) => time < 0 ? 0 : MathF.Min(time / rise, 1) * MathF.Exp(-MathF.Max(time - rise, 0) / fall);
}
