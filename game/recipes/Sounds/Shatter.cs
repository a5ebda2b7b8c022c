using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>Breaking glass: a crack, and ringing splinters, optionally followed by the rush of a fire.</summary>
public sealed class Shatter : Recipe<AudioClip>
{
    public int Splinters = 14;

    /// <summary>Volume of the rush of a fire that follows the breaking glass; 0 for none.</summary>
    public float Breath;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        float length = Breath > 0 ? 1.1f : 0.6f;
        var all = new SoundBuilder(length).Noise(dice).HighPass(2600).ApplyEnvelope(static time => 0.8f * MathF.Min(time / 0.002f, 1) * MathF.Exp(-time / 0.025f));
        for (int i = 0; i < Splinters; i++)
        {
            float start = dice.Between(0, 0.28f), height = dice.Between(2300f, 6200f);
            all.Ring(start, height, dice.Between(0.05f, 0.22f), dice.Between(0.03f, 0.09f)).Ring(start, height * 1.51f, 0.06f, 0.03f);
        }

        if (Breath > 0)
            all.Add(new SoundBuilder(length).Noise(dice).LowPass(420).ApplyEnvelope(time => MathF.Min(time / 0.12f, 1) * MathF.Exp(-time / 0.3f)), strength: 2.6f * Breath);
        return all.Compress(1.5f).ToClip(0.45f);
    }
}
