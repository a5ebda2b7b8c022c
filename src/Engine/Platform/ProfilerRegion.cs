using System.Diagnostics;

namespace Engine.Platform;

/// <summary>A measured region of the last frame.</summary>
/// <param name="Depth">The number of regions around it.</param>
/// <param name="Start">In ticks of <see cref="Stopwatch"/>.</param>
/// <param name="End">In ticks of <see cref="Stopwatch"/>.</param>
public readonly record struct ProfilerRegion(string Name, int Depth, long Start, long End)
{
    public double Milliseconds => Stopwatch.GetElapsedTime(Start, End).TotalMilliseconds;
}
