namespace KX.Game;

/// <summary>Says how far something has come that takes its time, such as a fade. It may wait first.</summary>
internal struct FadeClock
{
    private float time;

    public void Begin() => time = 0;

    /// <summary>Goes on, and gives the share of the way: below 0 it still waits, at 1 it is over.</summary>
    public float Advance(float wait, float length, float seconds)
    {
        time += seconds;
        if (time < wait) return -1;
        return length > 0 ? MathF.Min((time - wait) / length, 1) : 1;
    }
}
