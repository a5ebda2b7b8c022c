using System.Diagnostics;
using static SDL.SDL3;

namespace Engine.Platform;

/// <summary>Limits the frame rate: sleeps until the next frame is due.</summary>
/// <remarks>Due times are counted from the first frame, or the last late one, so that small delays don't add up to a lower rate.</remarks>
internal sealed class FramePacer
{
    private const double NanosecondsPerSecond = 1e9;

    private long lastStart = Stopwatch.GetTimestamp();
    private double due;

    /// <summary>Waits until the next frame is due, and returns the seconds since the start of the last one.</summary>
    /// <param name="maxFramesPerSecond">0 or less for no limit.</param>
    public double WaitForNext(double maxFramesPerSecond)
    {
        if (maxFramesPerSecond > 0) SleepUntilDue(1 / maxFramesPerSecond);
        long start = Stopwatch.GetTimestamp();
        double seconds = Stopwatch.GetElapsedTime(lastStart, start).TotalSeconds;
        lastStart = start;
        return seconds;
    }

    private void SleepUntilDue(double interval)
    {
        double now = Stopwatch.GetTimestamp() / (double)Stopwatch.Frequency;
        due += interval;
        // After a slow frame, counting restarts from now: catching up would only make the next frames too short.
        if (due < now) due = now;
        else if (due > now + interval) due = now + interval;
        if (due > now) SDL_DelayNS((ulong)((due - now) * NanosecondsPerSecond));
    }
}
