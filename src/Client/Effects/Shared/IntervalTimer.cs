namespace KX.Game;

/// <summary>A timer for events at regular intervals. Steps and intervals are both in seconds, or both in frames.</summary>
internal struct IntervalTimer
{
    private float waited;
    private bool isDue;

    /// <summary>Starts or restarts the timer.</summary>
    /// <param name="atOnce">Whether the first event is due in the next call of <see cref="IsDue"/>, instead of after one interval.</param>
    public void Begin(bool atOnce = false) => (waited, isDue) = (0, atOnce);

    public bool IsDue(float step, float interval)
    {
        waited += step;
        if (!isDue && waited < interval) return false;
        Begin();
        return true;
    }
}
