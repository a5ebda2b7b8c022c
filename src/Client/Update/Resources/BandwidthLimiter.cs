using System.Diagnostics;

namespace KX.Manager;

/// <summary>Limits the bandwidth of downloads, so that enough remains for the game's own connection.</summary>
internal sealed class BandwidthLimiter(double bytesPerSecond)
{
    /// <summary>Seconds of unused bandwidth that a download may use up later.</summary>
    private const double Credit = 0.25;

    private readonly Lock counting = new();
    private long counted;
    private double due;

    /// <summary>Blocks the calling thread until the limit allows the bytes received so far. For a limiter that only one download uses.</summary>
    /// <param name="received">All bytes since the start of the download.</param>
    /// <param name="isFree">Whether the bytes since the last call are exempt from the limit.</param>
    public void ThrottleTotal(long received, bool isFree = false)
    {
        long more = Math.Max(0, received - counted);
        counted = received;
        if (!isFree) Throttle(more);
    }

    /// <summary>Blocks the calling thread until the limit allows this many more bytes. Several downloads can share one limit.</summary>
    public void Throttle(long bytes)
    {
        double wait;
        lock (counting)
        {
            double now = Stopwatch.GetElapsedTime(0).TotalSeconds;
            due = Math.Max(due, now - Credit) + (bytes / bytesPerSecond);
            wait = due - now;
        }

        if (wait > 0) Thread.Sleep(TimeSpan.FromSeconds(wait));
    }
}
