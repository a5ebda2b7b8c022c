/*
 * Lays short noise splashes at a steady pace over a rush whose filter rises from 500 to 1400 Hz.
 */
using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>Water that runs past, with splashes in it.</summary>
public sealed class Gush : Recipe<AudioClip>
{
    public float Length = 0.95f;
    public int Splashes = 7;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        // The exponent moves the peak forward, to about 0.3 s of 0.95.
        var all = new SoundBuilder(Length).Noise(dice).BandPass(time => 500 + (900 * time / Length), 0.5f).ApplyEnvelope(time => MathF.Sin(MathF.PI * MathF.Pow(time / Length, 0.6f)));
        // The seventh splash starts at 0.51 s and ends at 0.67; more splashes need a Length to
        // match.
        for (int i = 0; i < Splashes; i++)
            all.Add(new SoundBuilder(0.16f).Noise(dice).BandPass(dice.Between(900f, 2400f), 0.9f).ApplyEnvelope(static time => MathF.Min(time / 0.008f, 1) * MathF.Exp(-time / 0.04f)), i * 0.085f, 1.3f);
        return all.Compress(1.3f).ToClip(0.4f);
    }
}
