namespace Engine.Rendering;

/// <summary>The settings of a render pipeline, from which it is created.</summary>
public abstract class PipelineDescription : DataAsset
{
    protected internal abstract RenderPipeline CreatePipeline();

    /// <summary>Discards the pipeline created from these settings, so that the next frame creates one that reads all of them again.</summary>
    protected internal void Invalidate() => RenderLoop.DropPipelineOf(this);

    protected override void Release()
    {
        base.Release();
        Invalidate();
    }
}
