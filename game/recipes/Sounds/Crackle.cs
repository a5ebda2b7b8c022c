/*
 * Layers a noise burst, randomly placed snaps and a low ring into one clip. One seeded sequence
 * feeds the noise and the draws, so reordering them changes the sound.
 */
using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>An electric spark: crackling, and a dry clap.</summary>
public sealed class Crackle : Recipe<AudioClip>
{
    public float Length = 0.45f;
    public int Snaps = 34;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var all = new SoundBuilder(Length).Noise(dice).HighPass(900).ApplyEnvelope(static time => 1.6f * MathF.Min(time / 0.002f, 1) * MathF.Exp(-time / 0.03f));
        // The latest start leaves room for a whole 0.02 s snap, so Length must exceed 0.03.
        for (int i = 0; i < Snaps; i++)
            all.Add(new SoundBuilder(0.02f).Noise(dice).HighPass(dice.Between(1500f, 4200f)).ApplyEnvelope(static time => MathF.Exp(-time / 0.003f)), dice.Between(0, Length - 0.03f), dice.Between(0.2f, 0.8f));
        return all.Ring(0, 118, 0.5f, 0.3f).Compress(1.6f).ToClip(0.4f);
    }
}
