namespace KX.Game;

/// <summary>Lets things come one after the other. Steps and intervals are both in seconds, or both in frames.</summary>
internal struct IntervalTimer
{
    private float waited;
    private bool isDue;

    /// <param name="atOnce">Whether the first comes without waiting.</param>
    public void Begin(bool atOnce = false) => (waited, isDue) = (0, atOnce);

    public bool IsDue(float step, float interval)
    {
        waited += step;
        if (!isDue && waited < interval) return false;
        Begin();
        return true;
    }
}
