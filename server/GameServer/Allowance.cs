using System.Diagnostics;

namespace GameServer;

/// <summary>What somebody may use up. It comes back steadily, and a few seconds' worth can be saved for when the network stutters.</summary>
internal struct Allowance(double perSecond, double seconds = 3)
{
    private double left = perSecond * seconds;
    private long last = Stopwatch.GetTimestamp();

    public bool TryTake(double amount)
    {
        long now = Stopwatch.GetTimestamp();
        left = Math.Min(perSecond * seconds, left + (Stopwatch.GetElapsedTime(last, now).TotalSeconds * perSecond));
        last = now;
        // Written so that something that is no number at all is refused too.
        if (!(amount <= left)) return false;
        left -= amount;
        return true;
    }
}
