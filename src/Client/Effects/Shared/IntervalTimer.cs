namespace KX.Game;

/// <summary>A timer for events at regular intervals, which are equally frequent at every frame rate.</summary>
internal struct IntervalTimer
{
    /// <summary>The duration in seconds of the frames in which some effects give their intervals. Also the minimum interval.</summary>
    public const float Frame = 1 / 60f;

    private float waited;
    private bool isDue;

    /// <summary>Starts or restarts the timer.</summary>
    /// <param name="atOnce">Whether the first event is due in the next call of <see cref="Advance"/>, instead of after one interval.</param>
    public void Begin(bool atOnce = false) => (waited, isDue) = (0, atOnce);

    /// <summary>
    /// Advances the timer by the duration of the last frame. Returns the number of events that are due: more than one if the frame was longer than
    /// the interval.
    /// </summary>
    /// <param name="interval">In seconds.</param>
    public int Advance(float interval)
    {
        if (isDue)
        {
            Begin();
            return 1;
        }

        interval = MathF.Max(interval, Frame);
        waited += Time.DeltaTime;
        // The tolerance is for rounding errors, which would delay the events by a frame when frame times and interval match.
        int due = (int)((waited / interval) + 0.001f);
        waited -= due * interval;
        return due;
    }
}
