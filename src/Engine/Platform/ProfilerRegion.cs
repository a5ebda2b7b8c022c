using System.Diagnostics;

namespace Engine.Platform;

/// <summary>One region of the last frame.</summary>
/// <param name="Name">What ran.</param>
/// <param name="Depth">How many regions it lies in.</param>
/// <param name="Start">When it began, on the clock of <see cref="Stopwatch"/>.</param>
/// <param name="End">When it ended, on the same clock.</param>
public readonly record struct ProfilerRegion(string Name, int Depth, long Start, long End)
{
    public double Milliseconds => Stopwatch.GetElapsedTime(Start, End).TotalMilliseconds;
}
