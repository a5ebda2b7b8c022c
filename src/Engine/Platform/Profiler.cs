using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Engine.Platform;

/// <summary>Measures named regions of the frame, on the main thread. Costs next to nothing while it is off.</summary>
/// <remarks>Switching it takes effect with the next frame, so that each frame is measured whole or not at all.</remarks>
public static class Profiler
{
    /// <summary>Room for the regions of a busy frame, so that one more fixed step than usual allocates nothing.</summary>
    private const int MostUsual = 256;

    private static readonly List<int> open = [];
    private static List<ProfilerRegion> regions = new(MostUsual);
    private static List<ProfilerRegion> lastRegions = new(MostUsual);
    private static ProfilerCapture? capture;
    private static bool isMeasuring;

    public static bool Enabled { get; set; }

    /// <summary>The regions of the last frame in the order in which they began.</summary>
    public static ReadOnlySpan<ProfilerRegion> LastFrame => CollectionsMarshal.AsSpan(lastRegions);

    public static bool IsCapturing => capture is not null;

    /// <summary>Writes every frame from now on to a file that the trace viewers of browsers open.</summary>
    public static void StartCapture(string path)
    {
        StopCapture();
        capture = new ProfilerCapture(path);
        Enabled = true;
    }

    /// <summary>Closes the file. Measuring goes on.</summary>
    public static void StopCapture()
    {
        capture?.Dispose();
        capture = null;
    }

    /// <summary>Measures until the result is disposed.</summary>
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

    /// <summary>Ends the region that began last.</summary>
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

    /// <summary>Also ends the regions that somebody forgot to end.</summary>
    private static void EndDownTo(int depth)
    {
        if (!MainThread.IsCurrent) return;
        while (open.Count > depth) End();
    }

    /// <summary>A region that lasts as long as this value.</summary>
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
