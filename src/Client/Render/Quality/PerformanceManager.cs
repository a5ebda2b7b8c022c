using KX.Core;

namespace KX.Manager;

/// <summary>Measures the frame rate for scripts, which lower or raise the quality when it leaves a range.</summary>
[Exposed]
public class PerformanceManager : View
{
    /// <summary>The frame rate assumed when a measurement reserves its frame queue.</summary>
    private const int UsualRate = 64;

    private readonly Dictionary<int, PerformanceInstance> instances = [];

    /// <summary>The values of <see cref="instances"/> as a list, so that a callback may add others.</summary>
    private readonly List<PerformanceInstance> inOrder = [];
    private int instanceId;

    /// <summary>The total memory that the program may use, in megabytes.</summary>
    [Exposed] public int systemMemorySize { get; private set; }

    [Exposed] public int NextInstanceId() => ++instanceId;

    /// <summary>
    /// Measures the frame rate, and calls an action repeatedly while it is below or above a threshold. Restarts a measurement with the same id.
    /// </summary>
    /// <param name="captureTime">The time over which the frame rate is averaged, in seconds.</param>
    [Exposed]
    public void StartFrameCapture(int id, float captureTime, float lowFpsThreshold, float highFpsThreshold, Action? lowFpsAction, Action? highFpsAction)
    {
        if (!instances.TryGetValue(id, out var watcher)) inOrder.Add(watcher = instances[id] = new PerformanceInstance());
        (watcher.captureTime, watcher.lowFpsThreshold, watcher.highFpsThreshold) = (captureTime, lowFpsThreshold, highFpsThreshold);
        (watcher.lowFpsAction, watcher.highFpsAction) = (lowFpsAction, highFpsAction);
        watcher.startFrameCapture = true;
        watcher.frameQueue.Clear();
        watcher.frameQueue.EnsureCapacity((int)Math.Clamp(captureTime * UsualRate, 0, 4096));
    }

    [Exposed]
    public void StopFrameCapture(int id)
    {
        if (instances.TryGetValue(id, out var watcher)) Stop(watcher);
    }

    /// <summary>Discards the frames that the measurement with an id has counted.</summary>
    [Exposed]
    public void ResetFrameCapture(int id)
    {
        if (instances.TryGetValue(id, out var watcher)) watcher.frameQueue.Clear();
    }

    [Exposed] public void StopAllFrameCapture() => inOrder.ForEach(Stop);

    [Exposed] public void ResetAllFrameCapture() => inOrder.ForEach(static watcher => watcher.frameQueue.Clear());

    protected override void OnFirstFrame() => systemMemorySize = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    protected override void OnFrame()
    {
        for (int i = 0; i < inOrder.Count; i++) inOrder[i].Count((float)Time.RealTime);
    }

    /// <summary>Restarts all measurements when the game gets the focus, since frames in the background don't count.</summary>
    protected override void OnAppFocus(bool focused)
    {
        if (focused) ResetAllFrameCapture();
    }

    protected override void OnAppPause(bool paused)
    {
        if (!paused) ResetAllFrameCapture();
    }

    private static void Stop(PerformanceInstance watcher)
    {
        watcher.startFrameCapture = false;
        watcher.frameQueue.Clear();
    }
}
