using System.Runtime.InteropServices;
using Engine.Graphics;
using Engine.Rendering;

namespace Bench;

/// <summary>A graphics driver that ignores draw calls, so that only the CPU work of the game is measured.</summary>
internal static unsafe class SilentDriver
{
    private static readonly string[] work =
        ["glDrawElementsInstancedBaseVertexBaseInstance", "glDrawElementsIndirect", "glBlitNamedFramebuffer", "glGenerateTextureMipmap", "glDispatchCompute", "glClear", "glCopyNamedBufferSubData"];

    public static void Start(Window window)
    {
        GraphicsDevice.Start(
            name => work.Contains(name) ? (nint)(delegate* unmanaged<void>)&DrawNothing : window.GetProcAddress(name),
            window.Width, window.Height);
        Workers.AreCoresBusy = false;

        // Characters are animated only where they are visible.
        GameLoop.Add(FramePhase.Visibility, Visibility.Notify);
    }

    /// <summary>The number of OpenGL calls that were ignored so far.</summary>
    public static int Calls { get; private set; }

    [UnmanagedCallersOnly]
    private static void DrawNothing() => Calls++;
}
