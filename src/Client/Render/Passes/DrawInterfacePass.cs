using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Draws the interface for cameras that show nothing else, with the models in it. Those that show the world have drawn it among the rest.</summary>
internal sealed class DrawInterfacePass : ScriptablePass
{
    private static readonly PassTags tags = new(KeywordStrings.UniversalForward, KeywordStrings.SRPDefaultUnlit);

    private readonly LightConstants constants = new();

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        if (status.rendering3DScene) return;
        LightModels(ref status);
        // The sorting order alone says what lies over what: a model with a higher one than its panel stands before it.
        var everything = CreateDrawingSetting(tags, DrawOrder.BackToFront, KeywordIds.uiLayer, transparent: true);
        context.DrawRenderers(status.cullingResults, everything with { FirstQueue = 0 });
    }

    /// <summary>Models in the interface have a light of their own, which scripts switch on with them, and neither fog nor shadows of the world.</summary>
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
