using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>A large bell, struck once.</summary>
public sealed class Bell : Recipe<AudioClip>
{
    /// <summary>The perceived pitch in Hz.</summary>
    public float Height = 165;

    /// <summary>Decay time in seconds.</summary>
    public float Fall = 7;
    public float Peak = 0.5f;

    protected override AudioClip Build(RecipeContext context)
    {
        float length = Fall * 1.2f;
        var all = new SoundBuilder(length).Noise(new SeededRandom(1)).BandPass(Height * 9, 1.5f).ApplyEnvelope(static time => 0.5f * MathF.Min(time / 0.002f, 1) * MathF.Exp(-time / 0.03f));
        // Hum, prime, minor third, fifth and octave, and partials that only the strike excites. Bells are not perfectly round, so each
        // partial is doubled, and the two beat against each other.
        foreach (var (part, strength, fall) in (ReadOnlySpan<(float, float, float)>)[(0.5f, 0.5f, 1), (1, 0.8f, 0.7f), (1.2f, 0.65f, 0.55f), (1.5f, 0.3f, 0.35f), (2, 0.7f, 0.3f), (2.67f, 0.3f, 0.14f), (3.2f, 0.2f, 0.09f)])
            all.Ring(0, Height * part, strength, Fall * fall).Ring(0, Height * part * 1.002f, strength * 0.7f, Fall * fall);
        return all.ApplyEnvelope(time => MathF.Min(1, (length - time) / 1.5f)).ToClip(Peak);
    }
}
