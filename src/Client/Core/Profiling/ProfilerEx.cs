namespace KX.Utility;

/// <summary>Measures a code region for the developer tools and the frame profiler. Nested regions must end in reverse order.</summary>
public static class ProfilerEx
{
    public static bool enableFunctionProfiler = true;
    public static bool enableFrameProfiler = true;

    public static void BeginSample(string? name, string? info)
    {
        if (enableFunctionProfiler) FunctionProfiler.BeginSample(name, info);
        if (enableFrameProfiler) Engine.Platform.Profiler.Begin(name ?? "");
    }

    public static void EndSample()
    {
        if (enableFrameProfiler) Engine.Platform.Profiler.End();
        if (enableFunctionProfiler) FunctionProfiler.EndSample(-1);
    }

    /// <summary>Measures the execution time of the code in a using statement.</summary>
    public readonly struct Scope : IDisposable
    {
        public Scope(string? name, string? info) => BeginSample(name, info);

        public void Dispose() => EndSample();
    }
}
