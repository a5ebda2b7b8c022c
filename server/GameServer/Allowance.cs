using System.Diagnostics;

namespace GameServer;

/// <summary>
/// A rate limiter (token bucket). The unused rate of some seconds accumulates, so that messages which a slow network delivers all at once
/// are accepted.
/// </summary>
internal struct Allowance(double perSecond, double seconds = 3)
{
    private double left = perSecond * seconds;
    private long last = Stopwatch.GetTimestamp();

    public bool TryTake(double amount)
    {
        long now = Stopwatch.GetTimestamp();
        left = Math.Min(perSecond * seconds, left + (Stopwatch.GetElapsedTime(last, now).TotalSeconds * perSecond));
        last = now;
        // Written so that NaN is refused, too.
        if (!(amount <= left)) return false;
        left -= amount;
        return true;
    }
}
