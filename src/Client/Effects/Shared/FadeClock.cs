namespace KX.Game;

/// <summary>The progress of a fade or another transition, which may start after a delay.</summary>
internal struct FadeClock
{
    private float time;

    public void Begin() => time = 0;

    /// <summary>Advances the time, and returns the progress: negative during the delay, 1 at the end.</summary>
    public float Advance(float wait, float length, float seconds)
    {
        time += seconds;
        if (time < wait) return -1;
        return length > 0 ? MathF.Min((time - wait) / length, 1) : 1;
    }
}
