using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>The cry of a mist creature: noise that is filtered to a tone, like howling wind.</summary>
public sealed class Cry : Recipe<AudioClip>
{
    public float Length = 0.7f;

    /// <summary>The initial pitch in Hz.</summary>
    public float Height = 300;

    /// <summary>The change of the pitch until the end, as a fraction of <see cref="Height"/>.</summary>
    public float Glide = -0.3f;

    /// <summary>The frequency of the tremolo in Hz.</summary>
    public float Growl = 24;

    /// <summary>The depth of the tremolo, from 0 to 1.</summary>
    public float Rough = 0.5f;

    /// <summary>Strength of the breath noise, which is added to the tone; 0 for none.</summary>
    public float Breath = 0.25f;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        float offset = dice.Between(0f, 1);
        var cry = new SoundBuilder(Length);
        foreach (var (part, sharpness, strength) in (ReadOnlySpan<(float, float, float)>)[(1, 24, 1), (2.02f, 18, 0.5f), (3.1f, 10, 0.28f)])
            cry.Add(new SoundBuilder(Length).Noise(dice).BandPass(time => HeightAt(time) * part, sharpness), strength: strength);
        cry.Add(new SoundBuilder(Length).Noise(dice).BandPass(2200, 0.6f), strength: Breath * 0.2f);
        return cry.ApplyEnvelope(time =>
        {
            float share = time / Length, swell = Mathx.SmoothStep(share / 0.18f) * MathF.Pow(1 - share, 1.4f);
            return swell * (1 - (Rough * (0.5f + (0.5f * MathF.Sin((time * Growl * MathF.Tau) + offset)))));
        }).Compress(1.6f).ToClip(0.4f);
    }

    /// <summary>Returns the pitch in Hz at a time in seconds: a linear glide, raised a little in the middle.</summary>
    private float HeightAt(float time) => Height * (1 + (Glide * time / Length) + (0.12f * MathF.Sin(time / Length * MathF.PI)));
}
