using System.Globalization;

namespace Engine.Platform;

/// <summary>How much memory the game takes, in bytes.</summary>
public static class MemoryUse
{
    private const long Kilobyte = 1024;

    /// <summary>Objects of the program, those included that nobody refers to any more.</summary>
    public static long Managed => GC.GetTotalMemory(forceFullCollection: false);

    /// <summary>What the runtime holds for objects, used or free.</summary>
    public static long ManagedReserved => Math.Max(GC.GetGCMemoryInfo().TotalCommittedBytes, Managed);

    /// <summary>All that the process holds in the machine's memory.</summary>
    public static long Process => Read("VmRSS:");

    /// <summary>All that the process has asked for, touched or not.</summary>
    public static long ProcessReserved => Read("VmData:");

    private static long Read(string name)
    {
        foreach (string line in File.ReadLines("/proc/self/status"))
        {
            if (!line.StartsWith(name, StringComparison.Ordinal)) continue;
            return long.Parse(line.AsSpan(name.Length).Trim(" \tkB"), CultureInfo.InvariantCulture) * Kilobyte;
        }

        return 0;
    }
}
