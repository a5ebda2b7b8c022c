using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>A flock that flies past: many wing beats, and a few calls.</summary>
public sealed class Flock : Recipe<AudioClip>
{
    public float Length = 0.9f;

    /// <summary>The number of wing beats.</summary>
    public int Wings = 30;
    public int Calls = 3;

    /// <summary>The mean frequency of the wing noise in Hz.</summary>
    public float Air = 1500;

    /// <summary>The mean frequency of the calls in Hz.</summary>
    public float Voice = 4200;

    /// <summary>The duration of a wing beat's sound, in seconds.</summary>
    public float Beat = 0.15f;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var all = new SoundBuilder(Length).Noise(dice, 0.3f).BandPass(time => Air * (0.6f + (0.6f * time / Length)), 0.8f).ApplyEnvelope(time => MathF.Sin(MathF.PI * MathF.Pow(time / Length, 0.8f)));
        for (int i = 0; i < Wings; i++)
        {
            var beat = new SoundBuilder(Beat).Noise(dice).BandPass(Air * dice.Between(0.6f, 1.4f), 0.9f).ApplyEnvelope(time => MathF.Sin(MathF.PI * MathF.Min(1, time / Beat)));
            all.Add(beat, dice.Between(0, Length - Beat), dice.Between(0.2f, 0.6f));
        }

        for (int i = 0; i < Calls; i++)
        {
            float start = dice.Between(0.1f, Length - 0.3f), height = Voice * dice.Between(0.85f, 1.15f);
            all.Ring(start, height, 0.35f, 0.07f, glide: -0.25f).Ring(start + 0.08f, height * 1.12f, 0.3f, 0.06f, glide: 0.2f);
        }

        return all.ToClip(0.35f);
    }
}
