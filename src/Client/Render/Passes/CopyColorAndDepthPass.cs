/*
 * Publishes copies of the camera's colour and depth targets as global textures, each only when the
 * context status asks for it. Excute first drops copies that this camera doesn't want, then makes
 * the wanted ones and restores the render target that the copying changed. The copies stay bound
 * for later draws until FrameCleanup releases them.
 */
using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Copies the colours and the depth of the opaque scene for shaders such as that of water, if the camera requests it.</summary>
internal sealed class CopyColorAndDepthPass : ScriptablePass
{
    private static readonly PropertyId opaqueTexture = KeywordStrings.CameraOpaqueTexture;
    private static readonly PropertyId depthTexture = KeywordStrings.CameraDepthTexture;

    private RenderTargetHandle color = new(KeywordStrings.CameraOpaqueTexture);
    private RenderTargetHandle depth = new(KeywordStrings.CameraDepthTexture);

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        // The copies of another camera would be wrong here.
        if (!status.copyDepth) ReleaseCopy(ref depth, depthTexture);
        if (!status.copyColorRt) ReleaseCopy(ref color, opaqueTexture);
        var copy = status.copyDepth ? CoreUtils.copyDepthMat : null;
        // Without the copy material a requested depth copy is skipped, even in the format for
        // which CopyDepth doesn't use it.
        if (!status.copyColorRt && !copy) return;
        if (status.copyColorRt) CopyColor();
        if (copy) CopyDepth(copy!);
        Commit();
        renderer.ReSetRenderTarget(status);
    }

    public override void FrameCleanup()
    {
        ReleaseCopy(ref depth, depthTexture);
        ReleaseCopy(ref color, opaqueTexture);
    }

    /// <summary>
    /// Clears the global along with the texture, so that no shader keeps reading a released one. An
    /// inactive handle leaves the global alone.
    /// </summary>
    private void ReleaseCopy(ref RenderTargetHandle copy, PropertyId name)
    {
        if (!copy.isActive) return;
        copy.ReleaseTemporaryRT(cmd);
        cmd.SetGlobalTexture(name, RenderTarget.None);
    }

    private void CopyColor()
    {
        var whole = renderer.ImageDescription;
        float scale = RVRenderPipeline.asset!.OpaqueTextureDawnSample;
        // At a scale of 0.5, 1920 x 1080 becomes 960 x 540. The lower limit matters for tiny
        // targets: a width of 3 at 0.3 would be cut to 0.
        var smaller = whole with { Width = Math.Max(1, (int)(whole.Width * scale)), Height = Math.Max(1, (int)(whole.Height * scale)), Samples = 1 };
        color.ReleaseTemporaryRT(cmd);
        color.GetTemporaryRT(cmd, smaller, TextureFilter.Bilinear);
        cmd.Show(renderer.colorTarget.Identifier, color.Identifier, new Rect(0, 0, smaller.Width, smaller.Height));
        cmd.SetGlobalTexture(opaqueTexture, color.Identifier);
    }

    private void CopyDepth(Material copy)
    {
        var whole = renderer.ImageDescription;
        depth.ReleaseTemporaryRT(cmd);
        // Point filtering, since a blend of 2 and 50 metres across an edge would be a depth where
        // nothing stands.
        depth.GetTemporaryRT(cmd, whole with { Format = CoreUtils.depthFormat, Samples = 1 }, TextureFilter.Point);
        if (CoreUtils.depthFormat == TextureFormat.Depth) cmd.Show(renderer.depthTarget.Identifier, depth.Identifier, new Rect(0, 0, whole.Width, whole.Height));
        else cmd.Blit(renderer.depthTarget.Identifier, depth.Identifier, copy);
        cmd.SetGlobalTexture(depthTexture, depth.Identifier);
    }
}
