using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>Soft tones, struck one after the other: a click of the interface, or a chord.</summary>
public sealed class Chime : Recipe<AudioClip>
{
    /// <summary>The notes, in semitones above the A of 220 Hz.</summary>
    public float[] Notes = [12];

    /// <summary>Seconds between the beginnings of successive notes.</summary>
    public float Apart = 0.03f;

    /// <summary>Decay time of a note in seconds.</summary>
    public float Fall = 0.05f;

    /// <summary>Attack time of a note in seconds; 0 for a struck one.</summary>
    public float Rise;

    /// <summary>The peak level, from 0 to 1.</summary>
    public float Peak = 0.25f;

    protected override AudioClip Build(RecipeContext context)
    {
        float length = (Notes.Length * Apart) + (Fall * 2.5f) + Rise;
        var all = new SoundBuilder(length + 0.02f);
        for (int i = 0; i < Notes.Length; i++)
        {
            float tone = 220 * MathF.Pow(2, Notes[i] / 12);
            var note = new SoundBuilder(length - (i * Apart));
            // A second, slightly detuned oscillator makes the tone warmer.
            foreach (var (part, strength) in (ReadOnlySpan<(float, float)>)[(1, 1), (1.004f, 0.6f), (2, 0.28f), (3.01f, 0.08f)]) note.Ring(0, tone * part, strength, Fall / MathF.Sqrt(part));
            if (Rise > 0) note.ApplyEnvelope(time => Mathx.SmoothStep(time / Rise));
            all.Add(note, i * Apart);
        }

        return all.ApplyEnvelope(time => MathF.Min(1, (length - time) / 0.02f)).ToClip(Peak);
    }
}
