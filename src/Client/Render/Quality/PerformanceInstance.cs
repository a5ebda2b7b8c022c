namespace KX.Manager;

/// <summary>Measures the frame rate, and calls an action repeatedly while it is outside a range.</summary>
public sealed class PerformanceInstance
{
    /// <summary>The time stamps of the frames in the last <see cref="captureTime"/> seconds, in seconds of real time, the oldest first.</summary>
    public readonly Queue<float> frameQueue = new();
    public bool startFrameCapture;

    /// <summary>The length of the time window in which frames are counted, in seconds.</summary>
    public float captureTime = 30;
    public float lowFpsThreshold = 20;
    public float highFpsThreshold = 29;
    public Action? lowFpsAction;
    public Action? highFpsAction;

    /// <summary>
    /// Counts a frame, and calls <see cref="lowFpsAction"/> or <see cref="highFpsAction"/> if the frame rate is below or above its threshold. The
    /// frame rate is the average over <see cref="captureTime"/> seconds, so no action is called before.
    /// </summary>
    /// <param name="now">The real time of the frame, in seconds.</param>
    public void Count(float now)
    {
        if (!startFrameCapture) return;
        frameQueue.Enqueue(now);
        while (frameQueue.Count > 1 && now - frameQueue.Peek() >= captureTime)
        {
            float rate = (frameQueue.Count - 1) / (now - frameQueue.Dequeue());
            var action = rate < lowFpsThreshold ? lowFpsAction : rate > highFpsThreshold ? highFpsAction : null;
            if (action is null) continue;
            action();
            // The action may have stopped or reset the measurement.
            if (!startFrameCapture) return;
        }
    }
}
