using System.Diagnostics;

namespace KX.Manager;

/// <summary>Holds a download up, so that play keeps its share of the line.</summary>
internal sealed class BandwidthLimiter(double bytesPerSecond)
{
    /// <summary>Seconds for which a download that was slower may catch up.</summary>
    private const double Credit = 0.25;

    private readonly Lock counting = new();
    private long counted;
    private double due;

    /// <summary>To be called by the thread that reads, with all that has come so far. Returns when that much is due.</summary>
    /// <param name="isFree">What has come since the last call may have taken the whole line, and is not held against what follows.</param>
    public void Hold(long received, bool isFree = false)
    {
        long more = Math.Max(0, received - counted);
        counted = received;
        if (!isFree) Take(more);
    }

    /// <summary>The same for several downloads that share the line, each with what has come since it last called.</summary>
    public void Take(long bytes)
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
