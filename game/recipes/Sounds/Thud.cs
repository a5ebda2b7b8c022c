using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>An impact, such as a hit, a fall or a heavy step: a dull thud with noise.</summary>
public sealed class Thud : Recipe<AudioClip>
{
    /// <summary>The weight of the blow, which makes the sound lower and longer: 1 for a fist, 3 for an impact that shakes the ground.</summary>
    public float Weight = 1;

    /// <summary>Volume of the noise, such as torn mist or falling earth; 0 for none.</summary>
    public float Hiss = 0.4f;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        float length = 0.3f + (0.25f * Weight), fall = 0.05f * Weight, height = 150 / MathF.Sqrt(Weight) * dice.Between(0.92f, 1.08f);
        var off = new SoundBuilder(length).Noise(dice).HighPass(700).LowPass(5200).ApplyEnvelope(time => MathF.Min(time / 0.02f, 1) * MathF.Exp(-time / (0.07f * Weight)));
        return new SoundBuilder(length).Noise(dice).LowPass(420).ApplyEnvelope(time => 2 * MathF.Min(time / 0.002f, 1) * MathF.Exp(-time / fall))
            .Ring(0, height, 1.4f, 0.16f * Weight, glide: -0.45f)
            .Add(off, strength: Hiss)
            .Compress(2).ToClip(0.45f);
    }
}
