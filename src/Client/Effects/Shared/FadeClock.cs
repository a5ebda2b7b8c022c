namespace KX.Game;

/// <summary>The progress of a fade or another transition, which may start after a delay.</summary>
internal struct FadeClock
{
    private float time;

    public void Begin() => time = 0;

    /// <summary>Advances the time by a number of seconds. Returns the progress of the fade from 0 to 1, or -1 during the delay.</summary>
    public float Advance(float delay, float duration, float seconds)
    {
        time += seconds;
        if (time < delay) return -1;
        return duration > 0 ? MathF.Min((time - delay) / duration, 1) : 1;
    }
}
