namespace Engine.Rendering;

/// <summary>The settings of a pipeline, which know how to make it.</summary>
public abstract class PipelineDescription : DataAsset
{
    protected internal abstract RenderPipeline CreatePipeline();

    /// <summary>Has the pipeline made anew before the next frame, after settings have changed that it only reads when made.</summary>
    protected internal void Invalidate() => RenderLoop.DropPipelineOf(this);

    protected override void Release()
    {
        base.Release();
        Invalidate();
    }
}
