/*
 * Renders the visible objects that carry the distortion tag into a 256 by 256 texture, and
 * publishes it with the strength as shader globals. It does so only when the profile has
 * distortion enabled and in view, and stores that decision in the status. The mask stays allocated
 * until FrameCleanup or the next run that draws.
 */
using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Draws distortion effects, such as heat haze, into a small mask: the offsets by which the final pass moves each pixel.</summary>
internal sealed class DrawDistortionMaskPass : ScriptablePass
{
    private const int Size = 256;

    /// <summary>The colour for no distortion: half red and half green.</summary>
    private static readonly Color noDistortion = new(0.5f, 0.5f, 0, 0);

    private static readonly PassTags tags = new(KeywordStrings.DistortionMask);
    private static readonly PropertyId maskId = "_DistortionMaskTex";
    private static readonly PropertyId strengthId = "_DistortStrength";

    private RenderTargetHandle mask = new("DistortionMaskRT");

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        status.hasDistortion = status.effectSetting is { distortionEnable: true, distortionInView: true } && context.HasAny(status.cullingResults, tags);
        if (!status.hasDistortion) return;
        mask.ReleaseTemporaryRT(cmd);
        mask.GetTemporaryRT(cmd, new RenderTextureDescription(Size, Size), TextureFilter.Bilinear);
        // The old content needn't be loaded, because the clear overwrites all of it.
        cmd.SetRenderTarget(mask.Identifier, LoadAction.DontCare);
        cmd.ClearTarget(depth: false, color: true, noDistortion);
        cmd.SetGlobalVector(strengthId, new Vector4(status.effectSetting!.distortStrength));
        // The context draws outside cmd, so the target, clear and strength must be submitted
        // first.
        Commit();
        context.DrawRenderers(status.cullingResults, new DrawSettings(tags, DrawOrder.BackToFront));
        cmd.SetGlobalTexture(maskId, mask.Identifier);
        Commit();
        renderer.ReSetRenderTarget(status);
    }

    public override void FrameCleanup() => mask.ReleaseTemporaryRT(cmd);
}
