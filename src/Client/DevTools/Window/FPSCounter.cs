namespace KX.DevTools;

/// <summary>Calculates, once per interval (in seconds), the average frame rate and the frame rate that corresponds to the slowest frame.</summary>
public sealed class FPSCounter(float interval = 1)
{
    private float time;
    private float longest;
    private int count;

    public float FPS { get; private set; }

    public float minFPS { get; private set; }

    /// <summary>Counts a frame; called once per frame. Returns true when there are new values.</summary>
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
