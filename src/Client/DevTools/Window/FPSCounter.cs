namespace KX.DevTools;

/// <summary>Counts frames, and tells once in a while how many a second there were, and how many there would have been at the slowest.</summary>
public sealed class FPSCounter(float interval = 1)
{
    private float time;
    private float longest;
    private int count;

    public float FPS { get; private set; }

    public float minFPS { get; private set; }

    /// <summary>Once a frame. True when there are new figures.</summary>
    public bool Update() => Add(Time.UnscaledDeltaTime);

    internal bool Add(float frame)
    {
        count++;
        time += frame;
        longest = MathF.Max(longest, frame);
        if (time <= interval) return false;
        (FPS, minFPS) = (count / time, 1 / longest);
        (time, longest, count) = (0, 0, 0);
        return true;
    }
}
