using System.Diagnostics;

namespace Engine.Assets;

/// <summary>The time budget for loading in the current frame.</summary>
internal readonly struct LoadBudget
{
    private readonly long end;

    private LoadBudget(long end) => this.end = end;

    /// <summary>A budget without limit: the load is completed synchronously, including waits for other threads.</summary>
    public static LoadBudget Unlimited => new(long.MaxValue);

    public bool IsUnlimited => end == long.MaxValue;

    public bool IsSpent => !IsUnlimited && Stopwatch.GetTimestamp() >= end;

    public static LoadBudget OfMilliseconds(double milliseconds) =>
        new(Stopwatch.GetTimestamp() + (long)(milliseconds * Stopwatch.Frequency / 1000));
}
