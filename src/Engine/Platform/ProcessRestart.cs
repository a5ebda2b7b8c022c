using System.Runtime.InteropServices;
using System.Text;

namespace Engine.Platform;

/// <summary>Starts the program anew in its own process, so that whoever started it goes on waiting for the same one.</summary>
public static unsafe partial class ProcessRestart
{
    /// <summary>Whether the program asked for it while it ran.</summary>
    public static bool IsWanted { get; internal set; }

    /// <summary>Replaces the program by a fresh one with the same command line. Returns only when that fails.</summary>
    public static void Run()
    {
        byte[][] arguments = ReadCommandLine();
        byte** pointers = stackalloc byte*[arguments.Length + 1];
        for (int i = 0; i < arguments.Length; i++) pointers[i] = (byte*)GCHandle.Alloc(arguments[i], GCHandleType.Pinned).AddrOfPinnedObject();
        pointers[arguments.Length] = null;
        Replace(Environment.ProcessPath!, pointers);
        Log.Error($"The program could not be started again (error {Marshal.GetLastPInvokeError()}).");
    }

    /// <summary>The arguments as the system got them, each with the zero byte behind it.</summary>
    private static byte[][] ReadCommandLine() =>
        [.. Encoding.UTF8.GetString(File.ReadAllBytes("/proc/self/cmdline"))[..^1].Split('\0').Select(static argument => Encoding.UTF8.GetBytes(argument + '\0'))];

    [LibraryImport("libc", EntryPoint = "execv", SetLastError = true, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int Replace(string path, byte** arguments);
}
