namespace Engine.Graphics;

/// <summary>Lets the threads that decode meshes and textures also bring them to the device, while the main thread draws.</summary>
/// <remarks>They share one context beside that of the window. Without it, things go to the device when the main thread first needs them.</remarks>
internal static class Uploads
{
    private static readonly Lock turn = new();
    private static SharedContext? context;

    /// <summary>Takes up a context of its own, or none.</summary>
    public static void Use(SharedContext? shared)
    {
        lock (turn) context = shared;
    }

    /// <summary>Runs an upload on this thread, if it may reach the device. Only new things may go this way: nobody draws with them yet.</summary>
    public static void Run<T>(T target, Action<T> upload)
    {
        if (MainThread.IsCurrent) return;
        lock (turn)
        {
            if (context is null || !context.TryTake()) return;
            try
            {
                upload(target);

                // Another context finds it whole only when the device has done all of it.
                GraphicsDevice.Gl.Finish();
            }
            finally
            {
                context.Leave();
            }
        }
    }
}
