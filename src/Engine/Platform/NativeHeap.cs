using System.Runtime.InteropServices;

namespace Engine.Platform;

/// <summary>Settings of the native heap (malloc), which the graphics driver, the scripts and the runtime use.</summary>
public static partial class NativeHeap
{
    private const int TrimThreshold = -1, TopPadding = -2, OwnMappingThreshold = -3, MaxArenas = -8;
    private const int Arenas = 8, Kept = 256 << 20, TakenAtOnce = 16 << 20, LargestShared = 32 << 20;

    /// <summary>Limits the number of malloc arenas, to save memory. Call it before many threads exist.</summary>
    /// <remarks>
    /// By default there are up to eight arenas for each core, and memory that was once used in an arena stays with the process.
    /// </remarks>
    public static void ShareArenas() => Try(static () => SetOption(MaxArenas, Arenas));

    /// <summary>Returns free memory to the system. The next allocations take longer, so call it behind a loading screen.</summary>
    public static void ReturnFree() => Try(static () => Trim(0));

    /// <summary>Keeps freed memory for reuse by a software renderer.</summary>
    /// <remarks>
    /// The renderer allocates and frees megabytes for the vertices of each draw call. By default the C library would return them to
    /// the system every time, and allocating them again costs the main thread more than the drawing itself.
    /// </remarks>
    internal static void KeepForDriver() => Try(static () =>
    {
        SetOption(TrimThreshold, Kept);
        SetOption(TopPadding, TakenAtOnce);
        SetOption(OwnMappingThreshold, LargestShared);
    });

    private static void Try(Action action)
    {
        try
        {
            action();
        }
        catch (Exception exception) when (exception is DllNotFoundException or EntryPointNotFoundException)
        {
            // Another C library without these functions.
        }
    }

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int Trim(nuint kept);
}
