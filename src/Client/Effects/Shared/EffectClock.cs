namespace KX.Game;

/// <summary>The age of an effect component in seconds, negative during its delay.</summary>
/// <remarks>The time starts in the next frame: components that start together stay synchronous, whichever is updated first.</remarks>
internal struct EffectClock
{
    private int wokeIn;

    public float Seconds { get; private set; }

    public void Begin(float delay) => (wokeIn, Seconds) = (Time.FrameCount, -delay);

    public void Advance()
    {
        if (Time.FrameCount != wokeIn) Seconds += Time.DeltaTime;
    }

    /// <summary>Starts the effect's next repetition if the current one has lasted this many seconds. Returns whether it did.</summary>
    public bool TryRestart(float duration)
    {
        if (Seconds < duration) return false;
        Seconds = duration > 0 ? Seconds % duration : 0;
        return true;
    }
}
