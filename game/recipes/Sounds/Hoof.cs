/*
 * Mixes a band-passed knock and a ringing tone into low-passed noise, then compresses the sum so
 * that the layers sound as one hit.
 */
using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>A shod hoof on earth: the hollow knock of the horn over a soft thud.</summary>
public sealed class Hoof : Recipe<AudioClip>
{
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        // One factor scales both the knock's filter and the ring, so they shift together between
        // seeds: the filter lies between 765 and 935 Hz.
        float height = dice.Between(0.9f, 1.1f);
        var knock = new SoundBuilder(0.3f).Noise(dice).BandPass(850 * height, 3).ApplyEnvelope(static time => MathF.Min(time / 0.002f, 1) * MathF.Exp(-time / 0.03f));
        return new SoundBuilder(0.3f).Noise(dice).LowPass(190)
            .ApplyEnvelope(static time => 2.4f * MathF.Min(time / 0.004f, 1) * MathF.Exp(-time / 0.05f))
            .Ring(0, 240 * height, 0.5f, 0.035f)
            .Add(knock, strength: 0.9f)
            .Compress(1.8f).ToClip(0.34f);
    }
}
