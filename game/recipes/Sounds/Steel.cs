using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>The sound of a blade that is drawn from its sheath and rings, or is put back (Back).</summary>
public sealed class Steel : Recipe<AudioClip>
{
    public bool Back;

    /// <summary>Duration of the sound of the blade sliding along its sheath, in seconds.</summary>
    public float Slide = 0.24f;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        float length = Back ? Slide + 0.2f : Slide + 0.9f;
        var all = new SoundBuilder(length).Noise(dice).BandPass(time => Mathx.Lerp(Back ? 4200 : 2200, Back ? 2200 : 5200, MathF.Min(time / Slide, 1)), 2.5f)
            .ApplyEnvelope(time => time < Slide ? 0.8f * MathF.Pow(MathF.Sin(MathF.PI * time / Slide), 0.7f) : 0);
        if (Back) return all.Ring(Slide, 190, 0.6f, 0.09f).Ring(Slide, 620, 0.25f, 0.05f).ToClip(0.22f);
        foreach (var (tone, strength) in (ReadOnlySpan<(float, float)>)[(1870, 0.3f), (1883, 0.2f), (3120, 0.22f), (4710, 0.14f), (6350, 0.08f)]) all.Ring(Slide * 0.8f, tone, strength, 0.9f * 1900 / (tone + 600));
        return all.ToClip(0.25f);
    }
}
