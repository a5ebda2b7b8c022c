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

    /// <summary>
    /// Raises a frame rate limit until every frame is visible for the same number of refreshes, since movements look uneven otherwise: from
    /// 60 to 75 frames a second at 75 Hz, and to 72 at 144 Hz.
    /// </summary>
    /// <param name="cap">The limit in frames a second; 0 or less for none.</param>
    /// <param name="refreshRate">That of the display in Hz; 0 if unknown.</param>
    public static (double Limit, int RefreshesPerFrame) AdaptToDisplay(int cap, double refreshRate)
    {
        // A display can be a bit faster or slower than its nominal rate, such as 59.94 Hz.
        const double Tolerance = 1.005;
        int refreshes = cap > 0 ? Math.Max(1, (int)(refreshRate * Tolerance / cap)) : 1;
        return (cap > 0 ? Math.Max(cap, refreshRate / refreshes) * Tolerance : cap, refreshes);
    }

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
