using KX;

namespace CustomPipeline;

/// <summary>What the scene says of its shadows and its glow; the pipeline's own settings where it says nothing.</summary>
internal static class SceneLook
{
    public static float ShadowDistance => Scene is not { } scene ? RVRenderPipeline.asset!.shadowDistance : scene.useShadow ? scene.shadowDistance : 0;

    public static float ShadowStrength => Scene is { } scene ? scene.shadowStr : 1;

    [BareReference] private static GlobalSceneData? Scene => GlobalSceneData.Instance.OrNull();

    /// <summary>From which brightness on things glow, and how strongly; null when nothing does. A profile that a camera brought along speaks for itself.</summary>
    public static (float Threshold, float Intensity)? Glow(RVPipelineEffectProfile profile)
    {
        if (!profile.bloomEnable) return null;
        if (Scene is not { } scene || profile != RVRenderPipeline.asset!.effectSetting) return (profile.bloomThreshold, profile.bloomIntensity);
        return scene.useBloom ? (scene.bloomThreshold, scene.bloomIntensity) : null;
    }
}
