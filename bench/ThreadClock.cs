using System.Runtime.InteropServices;

namespace Bench;

/// <summary>How long this thread has worked: others use the machine too.</summary>
internal static unsafe class ThreadClock
{
    private const int ThreadTime = 3;

    public static double Milliseconds
    {
        get
        {
            long* now = stackalloc long[2];
            Read(ThreadTime, now);
            return (now[0] * 1e3) + (now[1] / 1e6);
        }
    }

    [DllImport("libc", EntryPoint = "clock_gettime")]
    private static extern int Read(int clock, long* time);
}
