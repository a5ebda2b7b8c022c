using System.Diagnostics;

namespace KX.Manager;

/// <summary>Holds a download up, so that play keeps its share of the line.</summary>
internal sealed class SpeedLimit(double bytesPerSecond)
{
    /// <summary>Seconds for which a download that was slower may catch up.</summary>
    private const double Credit = 0.25;

    private long counted;
    private double due;

    /// <summary>To be called by the thread that reads, with all that has come so far. Returns when that much is due.</summary>
    public void Hold(long received)
    {
        double now = Stopwatch.GetElapsedTime(0).TotalSeconds;
        due = Math.Max(due, now - Credit) + (Math.Max(0, received - counted) / bytesPerSecond);
        counted = received;
        if (due > now) Thread.Sleep(TimeSpan.FromSeconds(due - now));
    }
}
