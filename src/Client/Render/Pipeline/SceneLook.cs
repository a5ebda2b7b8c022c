using Engine.Graphics;
using KX;

namespace CustomPipeline;

/// <summary>What the scene says of its shadows and its glow; the pipeline's own settings where it says nothing.</summary>
internal static class SceneLook
{
    private static readonly PropertyId skyId = "_FigureSky";
    private static readonly PropertyId middleId = "_FigureMiddle";
    private static readonly PropertyId groundId = "_FigureGround";

    public static float ShadowDistance => Scene is not { } scene ? RVRenderPipeline.asset!.shadowDistance : scene.useShadow ? scene.shadowDistance : 0;

    public static float ShadowStrength => Scene is { } scene ? scene.shadowStr : 1;

    /// <summary>Tells the shaders of the light that the scene adds to its figures.</summary>
    public static void ShowFigureLight()
    {
        var (sky, middle, ground) = Scene is { } scene ? (scene.sky, scene.middle, scene.ground) : (Color.Black, Color.Black, Color.Black);
        ShaderGlobals.SetColor(skyId, sky);
        ShaderGlobals.SetColor(middleId, middle);
        ShaderGlobals.SetColor(groundId, ground);
    }

    [BareReference] private static GlobalSceneData? Scene => GlobalSceneData.Instance.OrNull();

    /// <summary>From which brightness on things glow, and how strongly; null when nothing does. A profile that a camera brought along speaks for itself.</summary>
    public static (float Threshold, float Intensity)? Glow(RVPipelineEffectProfile profile)
    {
        if (!profile.bloomEnable) return null;
        if (Scene is not { } scene || profile != RVRenderPipeline.asset!.effectSetting) return (profile.bloomThreshold, profile.bloomIntensity);
        return scene.useBloom ? (scene.bloomThreshold, scene.bloomIntensity) : null;
    }
}
