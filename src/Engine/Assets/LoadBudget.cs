using System.Diagnostics;

namespace Engine.Assets;

/// <summary>The time that loading may take from the current frame.</summary>
internal readonly struct LoadBudget
{
    private readonly long middle;
    private readonly long end;

    private LoadBudget(long middle, long end) => (this.middle, this.end) = (middle, end);

    /// <summary>Work until all is done, and wait for other threads too.</summary>
    public static LoadBudget Unlimited => new(long.MaxValue, long.MaxValue);

    public bool IsUnlimited => end == long.MaxValue;

    public bool IsSpent => !IsUnlimited && Stopwatch.GetTimestamp() >= end;

    /// <summary>Too little is left for a step that can't be interrupted.</summary>
    public bool IsHalfSpent => !IsUnlimited && Stopwatch.GetTimestamp() >= middle;

    public static LoadBudget OfMilliseconds(double milliseconds)
    {
        long now = Stopwatch.GetTimestamp(), length = (long)(milliseconds * Stopwatch.Frequency / 1000);
        return new LoadBudget(now + (length / 2), now + length);
    }
}
