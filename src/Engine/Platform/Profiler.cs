using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Engine.Platform;

/// <summary>Measures the duration of named regions of the frame, on the main thread. Almost free while it is disabled.</summary>
/// <remarks>Enabling and disabling take effect with the next frame, so that each frame is measured completely or not at all.</remarks>
public static class Profiler
{
    /// <summary>The initial capacity of the region lists: even a busy frame with additional fixed steps fits without an allocation.</summary>
    private const int InitialCapacity = 256;

    private static readonly List<int> open = [];
    private static List<ProfilerRegion> regions = new(InitialCapacity);
    private static List<ProfilerRegion> lastRegions = new(InitialCapacity);
    private static ProfilerCapture? capture;
    private static bool isMeasuring;

    public static bool Enabled { get; set; }

    /// <summary>The regions of the last measured frame, in the order in which they began.</summary>
    public static ReadOnlySpan<ProfilerRegion> LastFrame => CollectionsMarshal.AsSpan(lastRegions);

    public static bool IsCapturing => capture is not null;

    /// <summary>Enables the profiler, and writes all following frames to a trace file, which browsers' trace viewers can open.</summary>
    public static void StartCapture(string path)
    {
        StopCapture();
        capture = new ProfilerCapture(path);
        Enabled = true;
    }

    /// <summary>Closes the trace file. Measuring continues.</summary>
    public static void StopCapture()
    {
        capture?.Dispose();
        capture = null;
    }

    /// <summary>Measures a region until the returned value is disposed.</summary>
    public static Scope Region(string name)
    {
        var scope = new Scope(open.Count);
        Begin(name);
        return scope;
    }

    public static void Begin(string name)
    {
        ArgumentException.ThrowIfNullOrEmpty(name);
        if (!isMeasuring || !MainThread.IsCurrent) return;
        open.Add(regions.Count);
        regions.Add(new ProfilerRegion(name, open.Count - 1, Stopwatch.GetTimestamp(), 0));
    }

    /// <summary>Ends the innermost open region.</summary>
    public static void End()
    {
        if (!isMeasuring || open.Count == 0 || !MainThread.IsCurrent) return;
        ref var region = ref CollectionsMarshal.AsSpan(regions)[open[^1]];
        region = region with { End = Stopwatch.GetTimestamp() };
        open.RemoveAt(open.Count - 1);
    }

    internal static void BeginFrame()
    {
        isMeasuring = Enabled;
        if (isMeasuring) Begin("Frame");
    }

    internal static void EndFrame()
    {
        if (!isMeasuring) return;
        EndDownTo(0);
        (regions, lastRegions) = (lastRegions, regions);
        regions.Clear();
        capture?.Write(LastFrame);
    }

    /// <summary>Ends open regions, innermost first, until only <paramref name="depth"/> are open.</summary>
    private static void EndDownTo(int depth)
    {
        if (!MainThread.IsCurrent) return;
        while (open.Count > depth) End();
    }

    /// <summary>An open region. Disposing this ends it.</summary>
    public readonly ref struct Scope
    {
        private readonly int depth;

        internal Scope(int depth) => this.depth = depth;

        public void Dispose()
        {
            if (isMeasuring) EndDownTo(depth);
        }
    }
}
