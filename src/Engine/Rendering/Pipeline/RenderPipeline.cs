namespace Engine.Rendering;

/// <summary>Decides what is drawn in a frame, and in which order.</summary>
public abstract class RenderPipeline : IDisposable
{
    /// <summary>Draws the pictures of all cameras; they come by depth, the lowest first.</summary>
    protected internal abstract void Render(RenderContext context, IReadOnlyList<Camera> cameras);

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing)
    {
    }
}
