/*
 * Streams frames into one JSON array: the constructor opens it, each Write appends one frame's
 * regions, and Dispose closes it, so the file is complete JSON only after Dispose.
 */
using System.Diagnostics;
using System.Text.Json;

namespace Engine.Platform;

/// <summary>A file with the measured frames, in the JSON trace event format. Trace viewers show it as a flame graph.</summary>
internal sealed class ProfilerCapture : IDisposable
{
    /// <summary>
    /// At 10,000,000 ticks per second, one tick gives 0.1.
    /// </summary>
    private static readonly double microsecondsPerTick = 1e6 / Stopwatch.Frequency;

    private readonly FileStream file;
    private readonly Utf8JsonWriter writer;

    public ProfilerCapture(string path)
    {
        file = File.Create(path);
        writer = new Utf8JsonWriter(file);
        writer.WriteStartArray();
    }

    public void Write(ReadOnlySpan<ProfilerRegion> regions)
    {
        foreach (var region in regions)
        {
            writer.WriteStartObject();
            writer.WriteString("name"u8, region.Name);
            writer.WriteString("ph"u8, "X"u8);
            writer.WriteNumber("ts"u8, region.Start * microsecondsPerTick);
            writer.WriteNumber("dur"u8, (region.End - region.Start) * microsecondsPerTick);
            // Constant ids put the regions on one track, where viewers nest them by time; Depth
            // isn't written.
            writer.WriteNumber("pid"u8, 1);
            writer.WriteNumber("tid"u8, 1);
            writer.WriteEndObject();
        }

        writer.Flush();
    }

    public void Dispose()
    {
        writer.WriteEndArray();
        // Flushes the closing bracket but leaves the stream open, so the file is disposed after
        // it.
        writer.Dispose();
        file.Dispose();
    }
}
