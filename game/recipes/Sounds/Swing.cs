using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>The whoosh of a fast movement: high and short for a blade, low and long for a fist.</summary>
public sealed class Swing : Recipe<AudioClip>
{
    public float Length = 0.3f;

    /// <summary>The frequency in Hz at the fastest moment. Before and after, it is lower.</summary>
    public float Height = 1500;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        float fastest = dice.Between(0.5f, 0.62f);
        return new SoundBuilder(Length).Noise(dice).BandPass(time => Height * (0.35f + (0.65f * Speed(time))), 2.2f)
            .ApplyEnvelope(time => MathF.Pow(Speed(time), 2.2f)).ToClip(0.3f);

        float Speed(float time)
        {
            float share = MathF.Min(time / Length, 1);
            return share < fastest ? share / fastest : (1 - share) / (1 - fastest);
        }
    }
}
