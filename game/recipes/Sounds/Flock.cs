using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>Many wings that come past together, and a few birds that call.</summary>
public sealed class Flock : Recipe<AudioClip>
{
    public float Length = 0.9f;

    /// <summary>How many birds there are, and how many of them call.</summary>
    public int Wings = 30;
    public int Calls = 3;

    /// <summary>The height of the wings' rush and of the calls, in Hz.</summary>
    public float Air = 1500;
    public float Voice = 4200;

    /// <summary>Seconds that one wing beats.</summary>
    public float Beat = 0.05f;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        var dice = new Dice(Seed);
        var all = new SoundBuilder(Length).Noise(dice, 0.3f).Band(time => Air * (0.6f + (0.6f * time / Length)), 0.8f).Shape(time => MathF.Sin(MathF.PI * MathF.Pow(time / Length, 0.8f)));
        for (int i = 0; i < Wings; i++)
        {
            var beat = new SoundBuilder(Beat * 3).Noise(dice).Band(Air * dice.Between(0.6f, 1.4f), 0.9f).Shape(time => MathF.Sin(MathF.PI * MathF.Min(1, time / (Beat * 3))));
            all.Add(beat, dice.Between(0, Length - (Beat * 3)), dice.Between(0.2f, 0.6f));
        }

        for (int i = 0; i < Calls; i++)
        {
            float start = dice.Between(0.1f, Length - 0.3f), height = Voice * dice.Between(0.85f, 1.15f);
            all.Ring(start, height, 0.35f, 0.07f, glide: -0.25f).Ring(start + 0.08f, height * 1.12f, 0.3f, 0.06f, glide: 0.2f);
        }

        return all.ToClip(0.35f);
    }
}
