using System.Runtime.InteropServices;

namespace Engine.Platform;

/// <summary>The memory that the C library hands out: to the graphics driver, the scripts, and the runtime itself.</summary>
public static partial class NativeHeap
{
    private const int TrimThreshold = -1, TopPadding = -2, OwnMappingThreshold = -3, MostArenas = -8;
    private const int Arenas = 8, Kept = 256 << 20, TakenAtOnce = 16 << 20, LargestShared = 32 << 20;

    /// <summary>Lets the threads share a few arenas; to be called before there are many.</summary>
    /// <remarks>Each thread would get one of its own, up to eight for each core, and what was touched there once stays with the game.</remarks>
    public static void ShareArenas() => Try(static () => SetOption(MostArenas, Arenas));

    /// <summary>Returns to the system what is free. The next who need it wait for it, so this belongs where nobody looks.</summary>
    public static void ReturnFree() => Try(static () => Trim(0));

    /// <summary>Lets a software renderer keep the memory that it works with.</summary>
    /// <remarks>
    /// It takes and returns megabytes for the vertices of each draw. The C library would hand them back to the system every time,
    /// and getting them again costs the main thread more than the drawing itself.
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
            // Another C library, with ways of its own.
        }
    }

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int Trim(nuint kept);
}
