using System.Buffers.Text;
using Microsoft.Win32.SafeHandles;

namespace Engine.Platform;

/// <summary>How much memory the game takes, in bytes.</summary>
public static class MemoryUse
{
    private const long Kilobyte = 1024;

    /// <summary>The system writes it anew for each look.</summary>
    private static readonly SafeFileHandle status = File.OpenHandle("/proc/self/status");

    /// <summary>Objects of the program, those included that nobody refers to any more.</summary>
    public static long Managed => GC.GetTotalMemory(forceFullCollection: false);

    /// <summary>What the runtime holds for objects, used or free.</summary>
    public static long ManagedReserved => Math.Max(GC.GetGCMemoryInfo().TotalCommittedBytes, Managed);

    /// <summary>All that the process holds in the machine's memory.</summary>
    public static long Process => Read("VmRSS:"u8);

    /// <summary>All that the process has asked for, touched or not.</summary>
    public static long ProcessReserved => Read("VmData:"u8);

    private static long Read(ReadOnlySpan<byte> name)
    {
        // The frame counter looks here while the game runs, so nothing may be allocated.
        Span<byte> text = stackalloc byte[4096];
        text = text[..RandomAccess.Read(status, text, 0)];
        int at = text.IndexOf(name);
        return at >= 0 && Utf8Parser.TryParse(text[(at + name.Length)..].TrimStart(" \t"u8), out long kilobytes, out _) ? kilobytes * Kilobyte : 0;
    }
}
