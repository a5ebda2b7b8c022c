namespace Scripting;

/// <summary>An operation of Lua's garbage collector. The values are those of Lua's own interface.</summary>
public enum CollectorAction
{
    Stop = 0,
    Restart = 1,

    /// <summary>Runs a full garbage collection.</summary>
    Collect = 2,

    /// <summary>Returns the memory that Lua uses, in kilobytes.</summary>
    Count = 3,

    /// <summary>Returns the bytes beyond the whole kilobytes of <see cref="Count"/>.</summary>
    CountRemainder = 4,
    Step = 5,

    /// <summary>Sets at which memory use the next cycle starts, in percent of the use after the last one, and returns the old value.</summary>
    SetPause = 6,

    /// <summary>Sets how fast the collector works relative to allocations, in percent, and returns the old value.</summary>
    SetStepMultiplier = 7,
}
