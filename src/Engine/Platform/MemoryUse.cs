using System.Buffers.Text;
using Microsoft.Win32.SafeHandles;

namespace Engine.Platform;

/// <summary>Memory usage of the process, in bytes.</summary>
public static class MemoryUse
{
    private const long Kilobyte = 1024;

    /// <summary>The system's pseudo-file with the memory usage of this process. Each read returns current values.</summary>
    private static readonly SafeFileHandle status = File.OpenHandle("/proc/self/status");

    /// <summary>The size of the managed heap, including garbage that is not collected yet.</summary>
    public static long Managed => GC.GetTotalMemory(forceFullCollection: false);

    /// <summary>Memory that the runtime has committed for managed objects, used or free.</summary>
    public static long ManagedReserved => Math.Max(GC.GetGCMemoryInfo().TotalCommittedBytes, Managed);

    /// <summary>The physical memory that the process uses (resident set size).</summary>
    public static long Process => Read("VmRSS:"u8);

    /// <summary>The memory that the process has allocated, touched or not (data segment).</summary>
    public static long ProcessReserved => Read("VmData:"u8);

    private static long Read(ReadOnlySpan<byte> name)
    {
        // The frame counter calls this while the game runs, so it must not allocate.
        Span<byte> text = stackalloc byte[4096];
        text = text[..RandomAccess.Read(status, text, 0)];
        int at = text.IndexOf(name);
        return at >= 0 && Utf8Parser.TryParse(text[(at + name.Length)..].TrimStart(" \t"u8), out long kilobytes, out _) ? kilobytes * Kilobyte : 0;
    }
}
