namespace KX.Manager;

/// <summary>Somebody who wants to hear when the frame rate leaves a range.</summary>
public sealed class PerformanceInstance
{
    /// <summary>The real times of the frames within the window, the oldest first.</summary>
    public readonly Queue<float> frameQueue = new();
    public bool startFrameCapture;

    /// <summary>The window over which frames are counted, in seconds.</summary>
    public float captureTime = 30;
    public float lowFpsThreshold = 20;
    public float highFpsThreshold = 29;
    public Action? lowFpsAction;
    public Action? highFpsAction;

    /// <summary>Takes up a frame. Once the window is full, tells in each frame whether there were too few, or more than needed.</summary>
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
            // Whoever has reacted may have stopped or emptied it.
            if (!startFrameCapture) return;
        }
    }
}
