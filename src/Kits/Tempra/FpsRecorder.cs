namespace com.quorlane.tempra;

/// <summary>Frame rate statistics, which also count sudden drops and low frame rates.</summary>
/// <param name="dropLimit">The smallest drop to count, as a negative number: the change in frames per second from one frame to the next.</param>
/// <param name="lowRates">Three limits for low frame rates, the worst first. A stored sample counts for the first limit above it. 0 disables a
/// limit.</param>
/// <param name="spacing">The interval between stored samples, in seconds.</param>
public sealed class FpsRecorder(int dropLimit, int[] lowRates, double spacing)
{
    private const int HeavyDrop = -10, LightDrop = -4;

    private readonly int[] lowTimes = Array.ConvertAll(lowRates, static rate => rate > 0 ? 0 : -1);
    private readonly List<int> dots = [];
    private double nextDot;
    private long sum;
    private int count, max, min = int.MaxValue;
    private int last = -1;
    private int heavyTimes, lightTimes, dropTimes;

    public FpsInfo Info => new((int)(sum / Math.Max(1, count)), max, count > 0 ? min : 0, count, heavyTimes, lightTimes, lowTimes[0], lowTimes[1], lowTimes[2], dropTimes, [.. dots]);

    /// <summary>Adds the frame rate of one frame.</summary>
    /// <param name="fps">Frames per second, calculated from this frame alone.</param>
    /// <param name="now">The current time in seconds.</param>
    public void Add(int fps, double now)
    {
        if (fps < 0) return;
        sum += fps;
        count++;
        (max, min) = (Math.Max(max, fps), Math.Min(min, fps));
        if (last >= 1)
        {
            int change = fps - last;
            if (change < HeavyDrop) heavyTimes++;
            else if (change < LightDrop) lightTimes++;
            if (change <= dropLimit) dropTimes++;
        }

        last = fps;
        if (nextDot == 0) nextDot = now + spacing;
        if (now < nextDot) return;
        nextDot = now + spacing;
        dots.Add(fps);
        int level = 0;
        while (level < lowRates.Length && fps >= lowRates[level]) level++;
        if (level < lowRates.Length) lowTimes[level]++;
    }
}

/// <summary>A summary of the frame rate.</summary>
/// <param name="totalTimes">The number of frames.</param>
/// <param name="heavyTimes">The number of drops by more than 10 frames per second from one frame to the next.</param>
/// <param name="lightTimes">The number of drops by 5 to 10 frames per second.</param>
/// <param name="lightTimes1">The number of stored samples in the worst level of low frame rates; -1 if the level is disabled.</param>
/// <param name="cusTimes">The number of drops that reach the "dropLimit" of <see cref="FpsRecorder"/>.</param>
/// <param name="fpsdots">The stored samples.</param>
public sealed record FpsInfo(
    int avg, int max, int min, int totalTimes, int heavyTimes, int lightTimes, int lightTimes1, int lightTimes2, int lightTimes3, int cusTimes, int[] fpsdots)
{
    public Dictionary<string, string> ToDictionary() => new()
    {
        [nameof(avg)] = $"{avg}",
        [nameof(max)] = $"{max}",
        [nameof(min)] = $"{min}",
        [nameof(totalTimes)] = $"{totalTimes}",
        [nameof(heavyTimes)] = $"{heavyTimes}",
        [nameof(lightTimes)] = $"{lightTimes}",
        [nameof(lightTimes1)] = $"{lightTimes1}",
        [nameof(lightTimes2)] = $"{lightTimes2}",
        [nameof(lightTimes3)] = $"{lightTimes3}",
        [nameof(cusTimes)] = $"{cusTimes}",
        [nameof(fpsdots)] = string.Join(' ', fpsdots),
    };
}

/// <summary>Records the frame rate every frame, and reports the summary to the publisher when the game quits.</summary>
public sealed class FpsComponent : Behaviour
{
    private double lastTime;

    internal FpsRecorder Recorder { get; set; } = null!;

    protected override void OnFirstFrame() => lastTime = Time.RealTime;

    protected override void OnFrame()
    {
        double now = Time.RealTime, passed = now - lastTime;
        lastTime = now;
        if (passed > 0) Recorder.Add((int)(1 / passed), now);
    }

    protected override void OnAppQuit() => Tempra.Report(Recorder.Info);
}
