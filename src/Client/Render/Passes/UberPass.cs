using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>The final post-processing pass: combines the frame with bloom, distortion and colour grading, and applies anti-aliasing (FXAA).</summary>
internal sealed class UberPass : ScriptablePass
{
    private const int CombinePass = 0;
    private const int SmoothPass = 1;
    private const int TexturePass = 2;

    private static readonly PropertyId bloomTexture = "_BloomTex";

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        if (status.gradesTexture) renderer.FullScreenBlit(status, CoreUtils.uberMat, TexturePass);
        if (!status.isLastWorldCamera) return;
        if (!status.effectSetting || CoreUtils.uberMat is not { } material || !ShaderGlobals.GetTexture(KeywordStrings.InternalLut))
        {
            // A camera without effects, or before their shaders are loaded, still shows the world.
            renderer.ConvertToDisplayColors(status, CoreUtils.blitMat, BlitPass.Finish);
            return;
        }

        bool glows = !status.bloomRTId.IsNone;
        material.SetKeyword(KeywordStrings.FXAA, RVRenderPipeline.UsesFxaa);
        material.SetKeyword(KeywordStrings.BLOOM_ENABLE, glows);
        material.SetKeyword(KeywordStrings.DISTORTION_ENABLE, status.hasDistortion);
        if (glows) cmd.SetGlobalTexture(bloomTexture, status.bloomRTId);
        Commit();
        renderer.ConvertToDisplayColors(status, material, CombinePass);
        if (RVRenderPipeline.UsesFxaa) renderer.ScheduleAntiAliasing(material, SmoothPass);
    }
}
