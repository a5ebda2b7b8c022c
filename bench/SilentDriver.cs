using System.Runtime.InteropServices;
using Engine.Graphics;
using Engine.Rendering;

namespace Bench;

/// <summary>Takes everything that the graphics card would get, and draws nothing: what is left is the game's own work.</summary>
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

        // Figures move only where they are seen.
        GameLoop.Add(FramePhase.Visibility, Visibility.Tell);
    }

    /// <summary>How often it was asked for work.</summary>
    public static int Calls { get; private set; }

    [UnmanagedCallersOnly]
    private static void DrawNothing() => Calls++;
}
