using System.Runtime.InteropServices;

namespace Engine.Graphics;

/// <summary>Lets a software renderer keep the memory that it works with.</summary>
/// <remarks>
/// It takes and returns megabytes for the vertices of each draw. The C library would hand them back to the system every time,
/// and getting them again costs the main thread more than the drawing itself.
/// </remarks>
internal static partial class DriverMemory
{
    private const int TrimThreshold = -1, TopPadding = -2, OwnMappingThreshold = -3;
    private const int Kept = 256 << 20, TakenAtOnce = 16 << 20, LargestShared = 32 << 20;

    public static void Keep()
    {
        try
        {
            SetOption(TrimThreshold, Kept);
            SetOption(TopPadding, TakenAtOnce);
            SetOption(OwnMappingThreshold, LargestShared);
        }
        catch (Exception exception) when (exception is DllNotFoundException or EntryPointNotFoundException)
        {
            // Another C library, with ways of its own.
        }
    }

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}
