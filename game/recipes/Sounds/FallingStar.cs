using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>A thin whistle with falling pitch, and a soft thud.</summary>
public sealed class FallingStar : Recipe<AudioClip>
{
    /// <summary>Seconds from the beginning of the whistle to the impact.</summary>
    public float Fall = 0.28f;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var thud = new SoundBuilder(0.3f).Noise(dice).LowPass(500).ApplyEnvelope(static time => 2 * MathF.Exp(-time / 0.05f)).Ring(0, 130, 1, 0.16f, glide: -0.4f);
        return new SoundBuilder(Fall + 0.35f).Noise(dice).BandPass(time => 4200 - (2600 * MathF.Min(time / Fall, 1)), 30)
            .ApplyEnvelope(time => time < Fall ? 2.5f * time / Fall : 0).Add(thud, Fall).ToClip(0.35f);
    }
}
