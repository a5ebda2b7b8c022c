namespace KX.Utility;

/// <summary>Times a region for the developer tools and for the frame profiler at once. Regions close in the reverse order.</summary>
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

    /// <summary>Times what stands inside a using.</summary>
    public readonly struct Scope : IDisposable
    {
        public Scope(string? name, string? info) => BeginSample(name, info);

        public void Dispose() => EndSample();
    }
}
