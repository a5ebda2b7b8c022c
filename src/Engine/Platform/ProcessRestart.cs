using System.Runtime.InteropServices;
using System.Text;

namespace Engine.Platform;

/// <summary>Restarts the program within the same process, so that a program that waits for its end continues to wait.</summary>
public static unsafe partial class ProcessRestart
{
    /// <summary>Whether the program is to be restarted when it ends.</summary>
    public static bool IsWanted { get; internal set; }

    /// <summary>Replaces the running program by a new instance with the same command line. Returns only when that fails.</summary>
    public static void Run()
    {
        byte[][] arguments = ReadCommandLine();
        byte** pointers = stackalloc byte*[arguments.Length + 1];
        for (int i = 0; i < arguments.Length; i++) pointers[i] = (byte*)GCHandle.Alloc(arguments[i], GCHandleType.Pinned).AddrOfPinnedObject();
        pointers[arguments.Length] = null;
        Replace(Environment.ProcessPath!, pointers);
        Log.Error($"The program could not be restarted (error {Marshal.GetLastPInvokeError()}).");
    }

    /// <summary>Returns the command line arguments, each as UTF-8 with a terminating zero byte.</summary>
    private static byte[][] ReadCommandLine() =>
        [.. Encoding.UTF8.GetString(File.ReadAllBytes("/proc/self/cmdline"))[..^1].Split('\0').Select(static argument => Encoding.UTF8.GetBytes(argument + '\0'))];

    [LibraryImport("libc", EntryPoint = "execv", SetLastError = true, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int Replace(string path, byte** arguments);
}
