namespace CustomPipeline;

/// <summary>What a scene says of its shadows and its glow.</summary>
internal interface ISceneLook
{
    /// <summary>0 for none.</summary>
    float ShadowDistance { get; }

    float ShadowStrength { get; }

    /// <summary>From which brightness on things glow, and how strongly; null when nothing does.</summary>
    (float Threshold, float Intensity)? Glow { get; }
}

/// <summary>What the scene that is shown says; the pipeline's own settings where it says nothing.</summary>
internal static class SceneLook
{
    /// <summary>Gives the scene that is shown, if it says anything.</summary>
    public static Func<ISceneLook?> Find { get; set; } = static () => null;

    public static float ShadowDistance => Find()?.ShadowDistance ?? RVRenderPipeline.asset!.shadowDistance;

    public static float ShadowStrength => Find()?.ShadowStrength ?? 1;

    /// <summary>A profile that a camera brought along speaks for itself.</summary>
    public static (float Threshold, float Intensity)? Glow(RVPipelineEffectProfile profile)
    {
        if (!profile.bloomEnable) return null;
        return profile == RVRenderPipeline.asset!.effectSetting && Find() is { } scene ? scene.Glow : (profile.bloomThreshold, profile.bloomIntensity);
    }
}
