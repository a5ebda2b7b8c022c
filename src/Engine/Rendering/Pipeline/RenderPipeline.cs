namespace Engine.Rendering;

/// <summary>Determines what is drawn in a frame, and in which order.</summary>
public abstract class RenderPipeline : IDisposable
{
    /// <summary>Renders the given cameras, which are sorted by ascending depth.</summary>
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
