using System.Diagnostics;

namespace GameServer;

/// <summary>What somebody may use up. It comes back steadily, and a few seconds' worth can be saved for when the network stutters.</summary>
internal struct Allowance(double perSecond)
{
    private const double Seconds = 3;

    private double left = perSecond * Seconds;
    private long last = Stopwatch.GetTimestamp();

    public bool TryTake(double amount)
    {
        long now = Stopwatch.GetTimestamp();
        left = Math.Min(perSecond * Seconds, left + (Stopwatch.GetElapsedTime(last, now).TotalSeconds * perSecond));
        last = now;
        // Written so that something that is no number at all is refused too.
        if (!(amount <= left)) return false;
        left -= amount;
        return true;
    }
}
