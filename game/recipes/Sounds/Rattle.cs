using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>A series of hard knocks: the pegs of a prize wheel that slows down, or a chain.</summary>
public sealed class Rattle : Recipe<AudioClip>
{
    public float Length = 5;
    public int Knocks = 44;

    /// <summary>The rate of the first knocks, relative to the average rate: 1 for steady knocks, more for knocks that slow down.</summary>
    public float Slowing = 2.2f;

    /// <summary>The pitch of a knock in Hz.</summary>
    public float Height = 900;

    /// <summary>Volume of a metallic impact at the end; 0 for none. A louder one also sounds longer.</summary>
    public float Clang;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var all = new SoundBuilder(Length + 0.2f + Clang);
        for (int i = 0; i < Knocks; i++)
        {
            // The pauses grow: at the default slowing, half of the knocks are in the first quarter of the time.
            float start = Length * (1 - MathF.Pow(1 - ((i + 1) / (float)Knocks), 1 / Slowing)), height = Height * dice.Between(0.94f, 1.06f);
            all.Ring(start, height, dice.Between(0.6f, 1f), 0.03f).Ring(start, height * 2.7f, 0.3f, 0.015f);
        }

        if (Clang > 0)
        {
            foreach (var (tone, strength) in (ReadOnlySpan<(float, float)>)[(74, 2.4f), (211, 1.2f), (347, 0.9f), (563, 0.6f), (1190, 0.3f)]) all.Ring(Length, tone, strength * Clang, 0.5f * Clang * 200 / (tone + 100));
            all.Add(new SoundBuilder(0.2f).Noise(dice).LowPass(900).ApplyEnvelope(static time => MathF.Min(time / 0.002f, 1) * MathF.Exp(-time / 0.03f)), Length, 2 * Clang);
        }

        return all.Compress(1.3f).ToClip(0.4f);
    }
}
