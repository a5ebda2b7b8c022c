using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>A short creak of wood under load, such as the lid of a chest, with a rush of air.</summary>
public sealed class Creak : Recipe<AudioClip>
{
    public float Length = 0.55f;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var all = new SoundBuilder(Length).Noise(dice).BandPass(time => 500 + (2300 * MathF.Pow(time / Length, 1.5f)), 1.6f)
            .ApplyEnvelope(time => 1.3f * MathF.Pow(MathF.Sin(MathF.PI * MathF.Min(1, time / Length)), 2) * (time / Length));
        // Stick-slip friction: the wood slips and catches, faster and faster.
        for (float time = 0, step = 0.016f; time < 0.2f; time += step, step *= 0.95f)
            all.Ring(time, 310 + (700 * time), 0.5f, 0.012f).Ring(time, 820 + (900 * time), 0.3f, 0.008f);
        return all.ToClip(0.38f);
    }
}
