using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>
/// Depth prepass: first draws the depth of opaque objects whose shader has a pass "ZPrepass", so that each of their pixels is lit only once.
/// Optional, for scenes with much overdraw.
/// </summary>
internal sealed class DrawZPrePass : ScriptablePass
{
    private static readonly PassTags tags = new(KeywordStrings.ZPrepass);

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        if (!RVRenderPipeline.asset!.EnablePreZ) return;
        context.DrawRenderers(status.cullingResults, CreateDrawingSetting(tags, DrawOrder.FrontToBack, renderer.camera.CullingMask.Bits, withLights: false));
    }
}

/// <summary>Draws opaque objects, front to back.</summary>
internal sealed class DrawOpaquePass : ScriptablePass
{
    private static readonly PassTags tags = new(KeywordStrings.UniversalForward, KeywordStrings.SRPDefaultUnlit, KeywordStrings.Always);

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        CameraCommandBufferEvent.ExecuteInstancingBeforeOpaqueCMD(renderer);
        var settings = CreateDrawingSetting(tags, DrawOrder.FrontToBack, renderer.camera.CullingMask.Bits);
        context.DrawRenderers(status.cullingResults, settings with { LastQueue = CoreUtils.FirstDistantQueue - 1 });
        if (BeginBeyond(status))
        {
            context.DrawRenderers(status.cullingResults, settings with { FirstQueue = CoreUtils.FirstDistantQueue });
            EndBeyond(status);
        }

        context.DrawProjectors(status.cullingResults, tags);
    }
}

/// <summary>Runs the command buffers that other code has registered for the time after the opaque objects.</summary>
internal sealed class DrawAfterOpaquePass : ScriptablePass
{
    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        CameraCommandBufferEvent.ExecuteCommandBuffers(renderer, CommandBufferEventType.AfterOpaque);
        CameraCommandBufferEvent.ExecuteInstancingAfterOpaqueCMD(renderer);
    }
}

/// <summary>Draws the sky where no opaque object covers it.</summary>
internal sealed class DrawSkyboxPass : ScriptablePass
{
    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        renderer.ReSetRenderTarget(status);
        if (renderer.camera.Clear != CameraClear.Sky || !BeginBeyond(status)) return;
        context.DrawSky(renderer.camera);
        EndBeyond(status);
    }
}

/// <summary>Draws the outlines of objects whose shader has a pass "ToonOutline".</summary>
internal sealed class DrawOutlinePass : ScriptablePass
{
    private static readonly PassTags tags = new(KeywordStrings.ToonOutline);

    public override void Excute(RenderContext context, ref ContextStatus status) =>
        context.DrawRenderers(status.cullingResults, CreateDrawingSetting(tags, DrawOrder.Any, renderer.camera.CullingMask.Bits, withLights: false));
}

/// <summary>Draws transparent objects, back to front.</summary>
internal sealed class DrawTransparentPass : ScriptablePass
{
    private static readonly PassTags tags = new(KeywordStrings.UniversalForward, KeywordStrings.SRPDefaultUnlit);

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        CameraCommandBufferEvent.ExecuteBeforeTransparentCMD(renderer);
        renderer.ReSetRenderTarget(status);
        uint layers = renderer.camera.CullingMask.Bits & ~KeywordIds.hudLayer;
        if (layers == 0) return;
        var settings = CreateDrawingSetting(tags, DrawOrder.BackToFront, layers, transparent: true);
        if (BeginBeyond(status))
        {
            context.DrawRenderers(status.cullingResults, settings with { LastQueue = CoreUtils.LastDistantQueue });
            EndBeyond(status);
        }

        context.DrawRenderers(status.cullingResults, settings with { FirstQueue = CoreUtils.LastDistantQueue + 1 });
    }
}

/// <summary>Draws name plates and health bars on the finished image, so that colour grading doesn't change them.</summary>
internal sealed class DrawBeforeUIPass : ScriptablePass
{
    private static readonly PassTags tags = new(KeywordStrings.UniversalForward, KeywordStrings.SRPDefaultUnlit);

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        uint layers = renderer.camera.CullingMask.Bits & KeywordIds.hudLayer;
        if (layers == 0) return;
        renderer.DrawAtFullResolution(status, CreateDrawingSetting(tags, DrawOrder.BackToFront, layers, transparent: true));
        CameraCommandBufferEvent.ExecuteCommandBuffers(renderer, CommandBufferEventType.BeforeUI);
    }
}

/// <summary>Changes the draw settings of <see cref="DrawCullingMaskPass"/> for a camera.</summary>
public delegate void CullMaskDrawing(in ContextStatus status, ref DrawSettings settings, Camera camera);

/// <summary>
/// Draws opaque objects a second time, after post-processing, with draw settings that <see cref="OnRenderCullMaskPass"/> can change. Only for
/// cameras with <see cref="ContextStatus.renderingSpecialCamera"/>, which <see cref="RVRenderPipeline.OnCreateContexCallBack"/> can set.
/// </summary>
public sealed class DrawCullingMaskPass : ScriptablePass
{
    private static readonly PassTags tags = new(KeywordStrings.UniversalForward, KeywordStrings.SRPDefaultUnlit);

    public static CullMaskDrawing? OnRenderCullMaskPass { get; set; }

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        uint layers = renderer.camera.CullingMask.Bits;
        if (layers == 0) return;
        var settings = CreateDrawingSetting(tags, DrawOrder.BackToFront, layers);
        OnRenderCullMaskPass?.Invoke(status, ref settings, renderer.camera);
        context.DrawRenderers(status.cullingResults, settings);
    }
}
