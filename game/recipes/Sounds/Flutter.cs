using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>Small, fast wing beats that fade away.</summary>
public sealed class Flutter : Recipe<AudioClip>
{
    public float Length = 0.5f;

    /// <summary>Wing beats per second.</summary>
    public float Beats = 26;
    public int Seed = 1;

    protected override AudioClip Build(RecipeContext context) => new SoundBuilder(Length).Noise(new SeededRandom(Seed)).BandPass(1500, 0.8f)
        .ApplyEnvelope(time => Mathx.SmoothStep(time / 0.06f) * (1 - (time / Length)) * MathF.Pow(MathF.Abs(MathF.Sin(time * Beats * MathF.PI)), 3)).ToClip(0.3f);
}
