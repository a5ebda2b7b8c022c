using System.Runtime.InteropServices;

namespace Bench;

/// <summary>The processor time of the calling thread and of the whole process, in milliseconds. It excludes other programs.</summary>
internal static unsafe class ThreadClock
{
    private const int ProcessTime = 2, ThreadTime = 3;

    public static double Milliseconds => Ask(ThreadTime);

    public static double OfAllThreads => Ask(ProcessTime);

    private static double Ask(int clock)
    {
        long* now = stackalloc long[2];
        Read(clock, now);
        return (now[0] * 1e3) + (now[1] / 1e6);
    }

    [DllImport("libc", EntryPoint = "clock_gettime")]
    private static extern int Read(int clock, long* time);
}
