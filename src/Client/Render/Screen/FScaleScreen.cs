using Addons.Ocean;
using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;

namespace KX.Utility;

/// <summary>Renders the world of the main camera at a lower resolution, and scales the image up to the size of the window.</summary>
/// <remarks>
/// The interface keeps its full resolution. The component must not be on the object of the main camera. With the game's pipeline, it reduces the
/// pipeline's render scale. With other pipelines, its object also needs a camera, which draws only the scaled image.
/// </remarks>
public sealed class FScaleScreen : Behaviour, IImageEffect
{
    /// <summary>How often width and height are halved; 0 for full resolution.</summary>
    public int scale = 1;

    private readonly CommandBuffer commands = new("Enlarge the world");
    private RenderTexture? rt;
    private Camera? own;

    /// <summary>The main camera, which renders into <see cref="rt"/>.</summary>
    private Camera? drawn;

    /// <summary>The pipeline whose render scale was changed, and the original scale.</summary>
    private (RVRenderPipelineAsset? Pipeline, float Scale) scaled;

    /// <summary>Returns whether this component currently lowers the resolution of the world.</summary>
    public bool CheckResources() => rt || scaled.Pipeline;

    void IImageEffect.DrawEffect(RenderTexture source, RenderTexture target)
    {
        commands.Clear();
        commands.Blit(rt ? rt : source, target);
        GraphicsDevice.Run(commands);
    }

    protected override void OnEnable()
    {
        own = GetComponent<Camera>();
        if (own)
        {
            own.CullingMask = LayerMask.None;
            own.Clear = CameraClear.SolidColor;
            own.DepthPictures = DepthPictures.None;
        }

        Apply(scale);
    }

    protected override void OnFrame() => Apply(scale);

    protected override void OnDisable() => Apply(0);

    private void Apply(int halvings)
    {
        var pipeline = halvings > 0 ? RenderLoop.Description.OrNull() as RVRenderPipelineAsset : null;
        ScalePipeline(pipeline, halvings);
        if (pipeline) halvings = 0;
        if (halvings > 0) ResizeTarget(GraphicsDevice.ScreenWidth >> halvings, GraphicsDevice.ScreenHeight >> halvings);
        else ReleaseTarget();

        if (own) own.Enabled = rt;
        // Another camera may have become the main one since the last frame.
        if (drawn) drawn!.TargetTexture = null;
        drawn = Camera.Main.OrNull();
        if (drawn) drawn!.TargetTexture = rt;
        if (OceanRenderer.Instance is not { } ocean) return;
        ocean.SharedTarget = rt;
        ocean.TargetResolution = rt ? new Point2(rt.Width, rt.Height) : null;
    }

    private void ScalePipeline(RVRenderPipelineAsset? pipeline, int halvings)
    {
        if (pipeline != scaled.Pipeline)
        {
            if (scaled.Pipeline) scaled.Pipeline.renderSceneScale = scaled.Scale;
            scaled = (pipeline, pipeline.OrNull()?.renderSceneScale ?? 1);
        }

        if (pipeline) pipeline.renderSceneScale = scaled.Scale / (1 << halvings);
    }

    private void ResizeTarget(int width, int height)
    {
        if (rt && rt.Width == Math.Max(1, width) && rt.Height == Math.Max(1, height)) return;
        ReleaseTarget();
        rt = new RenderTexture(width, height, TextureFormat.R11G11B10F, depthBits: 24) { Name = "Small world" };
    }

    private void ReleaseTarget()
    {
        DestroyNow(rt);
        rt = null;
    }
}
