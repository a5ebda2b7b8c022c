/*
 * Mixes swelling, filtered noise with echoing drops, then turns the sum into a loop. The clip is
 * built longer than Length by the fade, which Loop receives.
 */
using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>The ambience of the vaults: moving air, and drops with an echo.</summary>
public sealed class Drips : Recipe<AudioClip>
{
    public float Length = 26;

    public int Count = 9;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        const float fade = 2;
        var dice = new SeededRandom(Seed);
        var draught = new Swell(Seed, Length);
        var all = new SoundBuilder(Length + fade).Noise(dice).LowPass(500).BandPass(time => 120 + (90 * draught.At(time, 6)), 1.5f).ApplyEnvelope(time => 0.3f + (0.7f * draught.At(time, 6)));
        for (int i = 0; i < Count; i++)
        {
            // Each drop has its own slot of Length / Count, about 2.9 s, and starts 10 to 80% into
            // it, so drops stay in order.
            float start = (i + dice.Between(0.1f, 0.8f)) * Length / Count, tone = dice.Between(700f, 1500f), strength = dice.Between(0.05f, 0.16f), echo = dice.Between(0.16f, 0.27f);
            // Each echo is weaker but rings longer: strengths fall as 1, 0.42, 0.18, 0.07.
            for (int answer = 0; answer < 4; answer++) all.Ring(start + (answer * echo), tone, strength * MathF.Pow(0.42f, answer), 0.03f + (0.03f * answer), glide: 0.5f);
        }

        return all.Loop(fade).ToClip(0.35f);
    }
}
