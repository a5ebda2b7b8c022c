using System.Collections.Concurrent;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>Lets the threads that decode meshes and textures have them brought to the device, while the main thread draws.</summary>
/// <remarks>They take turns with a few contexts beside that of the window. Without any, things go to the device when the main thread first needs them.</remarks>
internal static class Uploads
{
    /// <summary>As many uploads at once keep up with the decoding.</summary>
    private const int MostAtOnce = 3;

    private static BlockingCollection<SharedContext>? free;

    /// <summary>Goes on with contexts of a window, or with none.</summary>
    public static void Use(Window? window)
    {
        free = null;
        if (window is null) return;
        var contexts = new BlockingCollection<SharedContext>();
        for (int i = 0; i < MostAtOnce; i++)
            if (window.Share() is { } context) contexts.Add(context);
        if (contexts.Count > 0) free = contexts;
    }

    /// <summary>Brings something to the device from a thread that loads, and waits until it is there. Only new things may go this way: nobody draws with them yet.</summary>
    public static void Run<T>(T target, Action<T> upload)
    {
        if (MainThread.IsCurrent || free is not { } contexts) return;
        var context = contexts.Take();
        try
        {
            context.TryRun(() =>
            {
                upload(target);
                WaitForDevice();
            });
        }
        finally
        {
            contexts.Add(context);
        }
    }

    /// <summary>Another context finds things whole only when the device has done all that belongs to them.</summary>
    private static void WaitForDevice()
    {
        if (!GraphicsDevice.IsSoftware)
        {
            GraphicsDevice.Gl.Finish();
            return;
        }

        // A software renderer has copied them once it answers anything, and draws in the order in which it is told.
        // To finish, it would first fill all pixels of the frame that is being drawn beside.
        GraphicsDevice.Gl.Flush();
        GraphicsDevice.Gl.GetInteger(GetPName.Viewport, stackalloc int[4]);
    }
}
