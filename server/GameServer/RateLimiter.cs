using System.Diagnostics;

namespace GameServer;

/// <summary>
/// A rate limiter (token bucket). Unused tokens accumulate for some seconds, since a slow network may deliver several messages at once.
/// </summary>
/// <param name="perSecond">The number of tokens added per second.</param>
/// <param name="seconds">The seconds after which an empty bucket is full. It is full at the beginning.</param>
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
