using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>A small fire, such as that of a lantern or a torch: a soft rush with crackles.</summary>
public sealed class Embers : Recipe<AudioClip>
{
    public float Length = 9;

    /// <summary>Crackles per second.</summary>
    public float Snaps = 2.5f;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        const float fade = 0.5f;
        var dice = new SeededRandom(Seed);
        var breath = new Swell(Seed, Length);
        var all = new SoundBuilder(Length + fade).Noise(dice).BandPass(240, 0.6f).ApplyEnvelope(time => 0.05f + (0.12f * breath.At(time, 0.7f)));
        for (int i = 0; i < Snaps * Length; i++)
        {
            float fall = dice.Between(0.002f, 0.008f);
            all.Add(new SoundBuilder(0.05f).Noise(dice).BandPass(dice.Between(900f, 3800f), 1.2f).ApplyEnvelope(time => MathF.Min(time / 0.0008f, 1) * MathF.Exp(-time / fall)),
                dice.Between(0, Length), MathF.Pow(dice.Between(0.2f, 1f), 3));
        }

        return all.Loop(fade).ToClip(0.4f);
    }
}
