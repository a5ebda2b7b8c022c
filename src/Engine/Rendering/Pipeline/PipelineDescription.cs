namespace Engine.Rendering;

/// <summary>The settings of a render pipeline, from which it is created.</summary>
public abstract class PipelineDescription : DataAsset
{
    protected internal abstract RenderPipeline CreatePipeline();

    /// <summary>Recreates the pipeline before the next frame, after a change of settings that are read only at its creation.</summary>
    protected internal void Invalidate() => RenderLoop.DropPipelineOf(this);

    protected override void Release()
    {
        base.Release();
        Invalidate();
    }
}
