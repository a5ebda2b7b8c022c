using System.Runtime.InteropServices;

namespace Engine.Platform;

/// <summary>The physical state of the keyboard in an X11 session (also XWayland). SDL only knows the keys pressed while the window has the focus.</summary>
internal static unsafe partial class X11Keyboard
{
    /// <summary>The size of the bit field with the state of all keys, in bytes.</summary>
    private const int KeymapSize = 32;

    /// <summary>Whether a key is held, by its X11 key code. Always false on other display servers.</summary>
    public static bool IsDown(ushort code)
    {
        nint display = Window.Main?.X11Display ?? 0;
        if (display == 0 || code >= KeymapSize * 8) return false;
        byte* keys = stackalloc byte[KeymapSize];
        _ = QueryKeymap(display, keys);
        return (keys[code / 8] & (1 << (code % 8))) != 0;
    }

    [LibraryImport("libX11.so.6", EntryPoint = "XQueryKeymap")]
    private static partial int QueryKeymap(nint display, byte* keys);
}
