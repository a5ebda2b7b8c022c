using System.Collections.Concurrent;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>Uploads meshes and textures to the GPU from loading threads, while the main thread renders.</summary>
/// <remarks>The threads share a few additional OpenGL contexts. Without any, the main thread uploads the data at the end of the load.</remarks>
internal static class GpuUploads
{
    /// <summary>The number of OpenGL contexts for uploads. That many parallel uploads keep up with decoding.</summary>
    private const int ContextCount = 3;

    private static BlockingCollection<SharedContext>? free;

    /// <summary>Creates the OpenGL contexts for uploads, which share objects with a window's context. A null window removes them.</summary>
    public static void CreateContexts(Window? window)
    {
        free = null;
        if (window is null) return;
        var contexts = new BlockingCollection<SharedContext>();
        for (int i = 0; i < ContextCount; i++)
            if (window.Share() is { } context) contexts.Add(context);
        if (contexts.Count > 0) free = contexts;
    }

    /// <summary>
    /// Runs an upload on the calling loading thread, and waits until the GPU has completed it. Only for new objects that nothing draws yet. Does
    /// nothing on the main thread or without additional OpenGL contexts: the object is then uploaded later.
    /// </summary>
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

    /// <summary>Waits until the GPU has completed the upload: only then may another context use the object.</summary>
    private static void WaitForDevice()
    {
        if (!GraphicsDevice.IsSoftware)
        {
            GraphicsDevice.Gl.Finish();
            return;
        }

        // A software renderer has copied the data once it answers a query, and executes all draws in order.
        // Waiting for it to finish would include all pixels of the frame that the main thread is rendering.
        GraphicsDevice.Gl.Flush();
        GraphicsDevice.Gl.GetInteger(GetPName.Viewport, stackalloc int[4]);
    }
}
