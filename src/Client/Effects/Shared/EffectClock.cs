namespace KX.Game;

/// <summary>The seconds that a piece of an effect has been there, below 0 while it waits.</summary>
/// <remarks>They count from the frame after the one it woke in. So what wakes together stays together, whichever had its turn in that frame.</remarks>
internal struct EffectClock
{
    private int wokeIn;

    public float Seconds { get; private set; }

    public void Begin(float delay) => (wokeIn, Seconds) = (Time.FrameCount, -delay);

    public void Advance()
    {
        if (Time.FrameCount != wokeIn) Seconds += Time.DeltaTime;
    }

    /// <summary>Whether a round of so many seconds is over, so that the next one has begun.</summary>
    public bool BeginsAgain(float round)
    {
        if (Seconds < round) return false;
        Seconds = round > 0 ? Seconds % round : 0;
        return true;
    }
}
