using System.Diagnostics;

namespace GameServer;

/// <summary>
/// A rate limiter (token bucket). The unused rate of some seconds accumulates, so that messages which a slow network delivers all at once
/// are accepted.
/// </summary>
internal struct RateLimiter(double perSecond, double seconds = 3)
{
    private double tokens = perSecond * seconds;
    private long lastRefill = Stopwatch.GetTimestamp();

    public bool TryTake(double amount)
    {
        long now = Stopwatch.GetTimestamp();
        tokens = Math.Min(perSecond * seconds, tokens + (Stopwatch.GetElapsedTime(lastRefill, now).TotalSeconds * perSecond));
        lastRefill = now;
        // Written so that NaN is refused, too.
        if (!(amount <= tokens)) return false;
        tokens -= amount;
        return true;
    }
}
