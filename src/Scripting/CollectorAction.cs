namespace Scripting;

/// <summary>What to ask of Lua's garbage collector. The numbers are Lua's own.</summary>
public enum CollectorAction
{
    Stop = 0,
    Restart = 1,

    /// <summary>Runs a full collection.</summary>
    Collect = 2,

    /// <summary>Gives the memory in use, in kilobytes.</summary>
    Count = 3,

    /// <summary>Gives the bytes left over by <see cref="Count"/>.</summary>
    CountRemainder = 4,
    Step = 5,

    /// <summary>Sets how much memory must grow before the next cycle, in percent, and gives the old value.</summary>
    SetPause = 6,

    /// <summary>Sets how fast the collector works against the growth of memory, in percent, and gives the old value.</summary>
    SetStepMultiplier = 7,
}
