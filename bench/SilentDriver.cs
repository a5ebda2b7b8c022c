using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Bench;

/// <summary>Takes everything that the graphics card would get, and draws nothing: what is left is the game's own work.</summary>
internal static unsafe class SilentDriver
{
    public static void Start(Window window) => GraphicsDevice.Start(
        name => name is "glDrawElementsInstancedBaseVertexBaseInstance" or "glClear" ? (nint)(delegate* unmanaged<void>)&DrawNothing : window.GetProcAddress(name),
        window.Width, window.Height);

    /// <summary>How often it was asked to draw or to clear.</summary>
    public static int Calls { get; private set; }

    [UnmanagedCallersOnly]
    private static void DrawNothing() => Calls++;
}
