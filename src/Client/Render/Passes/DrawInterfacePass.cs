using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>
/// Draws the interface and its models for cameras that show nothing else. Cameras that show the world draw the interface in their other passes.
/// </summary>
internal sealed class DrawInterfacePass : ScriptablePass
{
    private static readonly PassTags tags = new(KeywordStrings.UniversalForward, KeywordStrings.SRPDefaultUnlit);

    private readonly LightConstants constants = new();

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        if (status.rendering3DScene) return;
        LightModels(ref status);
        // The sorting order counts before the render queue: a model with a higher one than its panel is drawn over it.
        var settings = CreateDrawingSetting(tags, DrawOrder.BackToFront, KeywordIds.uiLayer, transparent: true);
        context.DrawRenderers(status.cullingResults, settings with { FirstQueue = 0 });
    }

    /// <summary>
    /// Lights models in the interface by the first directional light that affects only their layer, without fog and shadows. Changes nothing if there
    /// is no such light.
    /// </summary>
    private void LightModels(ref ContextStatus status)
    {
        var lights = status.cullingResults.VisibleLights;
        for (int i = 0; i < lights.Count; i++)
        {
            if (lights[i].Kind != LightKind.Directional || lights[i].Light.CullingMask.Bits != KeywordIds.uiLayer) continue;
            status.mainLightIndex = i;
            constants.SetupMainLight(cmd, status);
            foreach (string keyword in (ReadOnlySpan<string>)[KeywordStrings.MainLightShadows, KeywordStrings.AdditionalLightsPixel, KeywordStrings.LinearFog, KeywordStrings.DenseFog])
                CoreUtils.SetKeyword(cmd, keyword, false);
            Commit();
            return;
        }
    }
}
