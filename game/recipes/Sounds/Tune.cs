using Engine.Audio;

namespace Recipes.Sounds;

/// <summary>Generated music: strings play chords, a harp arpeggios, a flute the melody, and drums the rhythm.</summary>
/// <remarks>
/// Several pieces with different seeds can be played in any order, so that the music doesn't sound like a loop. The second half repeats the
/// melody of the first for as long as its chords are the same, which makes the tune recognisable.
/// </remarks>
public sealed class Tune : Recipe<AudioClip>
{
    private const int Rate = 22050;

    /// <summary>Beats in a bar (Beats), and eighth notes that the harp plays in it (Steps).</summary>
    private const int Beats = 4, Steps = 8;

    /// <summary>Seconds in which the last notes fade out, unless the tune loops.</summary>
    private const float Tail = 3.5f;

    /// <summary>The chords, one per bar, such as "D", "Bm" or "F#m".</summary>
    public string[] Chords = ["D", "G", "Bm", "A"];

    /// <summary>The scale of the flute, in semitones above the root of the first chord.</summary>
    public int[] Scale = [0, 2, 4, 7, 9];

    /// <summary>Duration of a beat in seconds.</summary>
    public float Beat = 0.9f;

    // The volumes of strings, harp, flute and drums; 0 leaves an instrument out.
    public float Strings = 0.5f;
    public float Harp = 0.5f;
    public float Flute = 0.35f;
    public float Drums;

    /// <summary>Whether the tune is played in a loop: its last notes then continue over its beginning.</summary>
    public bool Loops;

    public float Peak = 0.28f;
    public int Seed = 1;

    private float Bar => Beats * Beat;

    protected override AudioClip Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var all = new SoundBuilder((Chords.Length * Bar) + (Loops ? 0 : Tail), Rate);
        int key = ParseChord(Chords[0]).Root, flute = 12;
        for (int bar = 0; bar < Chords.Length; bar++)
        {
            if (bar == Chords.Length / 2) (dice, flute) = (new SeededRandom(Seed), 12);
            float start = bar * Bar;
            var (root, third) = ParseChord(Chords[bar]);
            int[] chord = [root, root + third, root + 7];
            if (Strings > 0)
                foreach (int note in (ReadOnlySpan<int>)[root - 12, .. chord]) all.Add(Bow(note, Bar + 0.5f, dice), start, Strings * (note < root ? 0.3f : 0.16f));
            for (int step = 0; Harp > 0 && step < Steps; step++)
            {
                // Up and down again, with an occasional rest.
                int at = step <= Steps / 2 ? step : Steps - step;
                if (step > 0 && IsLucky(dice, 0.18f)) continue;
                all.Add(Pluck(chord[at % 3] + (12 * (at / 3))), start + (step * Beat / 2) + dice.Between(0, 0.012f), Harp * (step % 4 == 0 ? 0.5f : dice.Between(0.22f, 0.36f)));
            }

            for (float beat = 0; Flute > 0 && beat < Beats;)
            {
                float length = IsLucky(dice, 0.3f) ? 2 : IsLucky(dice, 0.35f) ? 0.5f : 1;
                flute = NextNote(flute, key, chord, isStrong: beat == 0, dice);
                if (beat == 0 || IsLucky(dice, 0.62f)) all.Add(Blow(flute, length * Beat), start + (beat * Beat), Flute * 0.5f);
                beat += length;
            }

            if (Drums > 0)
                foreach (var (beat, strength) in (ReadOnlySpan<(float, float)>)[(0, 1), (1.5f, 0.5f), (2, 0.75f), (3, 0.5f), (3.5f, 0.6f)]) all.Add(Strike(dice), start + (beat * Beat), Drums * strength);
        }

        float end = all.Length;
        return (Loops ? all : all.ApplyEnvelope(time => MathF.Min(1, (end - time) / Tail))).ToClip(Peak);
    }

    /// <summary>Returns the next note of the melody, which is close to the last one.</summary>
    /// <param name="key">The root of the scale. All notes are in semitones above the A of 220 Hz.</param>
    /// <param name="isStrong">Whether to choose from the chord, instead of the whole scale.</param>
    private int NextNote(int last, int key, int[] chord, bool isStrong, SeededRandom dice)
    {
        var notes = (isStrong ? chord : Scale.Select(step => key + step)).SelectMany(static note => (int[])[note, note + 12, note + 24]).Where(note => note is > 4 and < 27 && note != last);
        return notes.OrderBy(note => Math.Abs(note - last) + dice.Between(0, 5)).First();
    }

    private static bool IsLucky(SeededRandom dice, float chance) => dice.Between(0f, 1f) < chance;

    // ---- Instruments -----------------------------------------------------------------------------------------

    private static float Tone(int note) => 220 * MathF.Pow(2, note / 12f);

    private static SoundBuilder Bow(int note, float length, SeededRandom dice)
    {
        float tone = Tone(note), phase = dice.Between(0, 6), detuned = tone * 1.003f;
        return new SoundBuilder(length, Rate)
            .Buzz(time => (MathF.Tau * tone * time) + (0.12f * MathF.Sin((5 * time) + phase)))
            .Buzz(time => (MathF.Tau * detuned * time) + phase)
            .LowPass(1100).ApplyEnvelope(time => MathF.Min(1, MathF.Min(time / 0.9f, (length - time) / 0.6f)) * 0.5f);
    }

    private static SoundBuilder Pluck(int note) =>
        new SoundBuilder(2.4f, Rate).Ring(0, Tone(note), 1, 1.5f).Ring(0, Tone(note) * 2, 0.35f, 0.8f).Ring(0, Tone(note) * 3.01f, 0.14f, 0.35f).Ring(0, Tone(note) * 5.02f, 0.05f, 0.12f);

    private static SoundBuilder Blow(int note, float length)
    {
        float tone = Tone(note), whole = length + 0.25f;
        return new SoundBuilder(whole, Rate).Ring(0, tone, 1, length * 3).Ring(0, tone * 2, 0.18f, length * 2).Ring(0, tone * 3, 0.06f, length * 2)
            .ApplyEnvelope(time => Mathx.SmoothStep(MathF.Min(time / 0.09f, (whole - time) / 0.25f)) * (1 + (0.1f * MathF.Sin(33 * time) * MathF.Min(1, time))));
    }

    private static SoundBuilder Strike(SeededRandom dice) =>
        new SoundBuilder(0.7f, Rate).Ring(0, 92, 1.2f, 0.28f, glide: -0.4f).Add(new SoundBuilder(0.3f, Rate).Noise(dice).LowPass(500).ApplyEnvelope(static time => MathF.Exp(-time / 0.03f)));

    // ---- Chords ----------------------------------------------------------------------------------------------

    /// <summary>Returns a chord's root in semitones from the A of 220 Hz (-7 to 4), and the size of its third: 3 for minor, 4 for major.</summary>
    private static (int Root, int Third) ParseChord(string chord)
    {
        if (chord is not [>= 'A' and <= 'G', ..]) throw new RecipeException($"\"{chord}\" is no chord.");
        int root = "C D EF G A B".IndexOf(chord[0], StringComparison.Ordinal);
        if (chord.Contains('#', StringComparison.Ordinal)) root++;
        if (chord.Contains('b', StringComparison.Ordinal)) root--;
        root -= 9;
        return (root < -7 ? root + 12 : root, chord.EndsWith('m') ? 3 : 4);
    }
}
