namespace CustomPipeline;

/// <summary>The shadow and bloom settings of a scene.</summary>
internal interface ISceneLook
{
    /// <summary>The distance up to which shadows are drawn, in metres; 0 for none, except around the hero.</summary>
    float ShadowDistance { get; }

    float ShadowStrength { get; }

    /// <summary>Threshold and intensity of the bloom; null for none.</summary>
    (float Threshold, float Intensity)? Bloom { get; }
}

/// <summary>The shadow and bloom settings of the current scene or, if it has none, those of the pipeline.</summary>
internal static class SceneLook
{
    /// <summary>Returns the settings of the current scene, or null.</summary>
    public static Func<ISceneLook?> Find { get; set; } = static () => null;

    public static float ShadowDistance => Find()?.ShadowDistance ?? RVRenderPipeline.asset!.shadowDistance;

    public static float ShadowStrength => Find()?.ShadowStrength ?? 1;

    /// <summary>
    /// Returns the bloom settings of a profile, or null for no bloom. The current scene can override those of the pipeline's default profile.
    /// </summary>
    public static (float Threshold, float Intensity)? Bloom(RVPipelineEffectProfile profile)
    {
        if (!profile.bloomEnable) return null;
        return profile == RVRenderPipeline.asset!.effectSetting && Find() is { } scene ? scene.Bloom : (profile.bloomThreshold, profile.bloomIntensity);
    }
}
