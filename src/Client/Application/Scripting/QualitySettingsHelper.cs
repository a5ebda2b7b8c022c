/*
 * Lets scripts read and change graphics settings of the main camera, its bloom component, the
 * ocean and the shader distances. Functions for the camera, bloom and ocean look their object up
 * again on each call and keep no reference, so they work on whatever is current, and a setting
 * applies only to the object found at that moment. Scripts pass plain numbers and booleans, which
 * are converted here to enums and component fields. The distances at the end work differently:
 * they are read from ShaderView but written to the stored preferences.
 */
using Addons.Ocean;
using Engine.Rendering;
using KX.Game;

namespace KX.Utility;

/// <summary>The graphics settings that scripts can change.</summary>
/// <remarks>Without a main camera, bloom component or ocean, setters do nothing and getters return 0, false or null.</remarks>
[Exposed]
public static class QualitySettingsHelper
{
    // ---- The main camera -------------------------------------------------------------------------------------

    [Exposed] public static int GetMainCameraDepthMode() => (int)(Camera.Main.OrNull()?.DepthPictures ?? DepthPictures.None);

    /// <summary>
    /// Converts the number to the enum without a check, since a C# cast accepts numbers that have
    /// no named member. The caller must pass a valid value of DepthPictures, such as one that
    /// GetMainCameraDepthMode returned.
    /// </summary>
    [Exposed]
    public static void SetMainCameraDepthMode(int depthMode)
    {
        if (Camera.Main.OrNull() is { } camera) camera.DepthPictures = (DepthPictures)depthMode;
    }

    // ---- Bloom -----------------------------------------------------------------------------------------------

    [Exposed] public static BloomOptimized? CheckBloom() => Camera.Main.OrNull()?.GetComponent<BloomOptimized>();

    /// <summary>
    /// The pattern fails on null as well as on another quality, so false means either that quality
    /// is not 1 or that there is no bloom. Use CheckBloom to tell these apart.
    /// </summary>
    [Exposed] public static bool GetBloomHighQuality() => CheckBloom() is { quality: 1 };

    /// <summary>
    /// Writes 1 or 0, the counterpart of the test for 1 in GetBloomHighQuality.
    /// </summary>
    [Exposed]
    public static void SetBloomHighQuality(bool isOn)
    {
        if (CheckBloom() is { } bloom) bloom.quality = isOn ? 1 : 0;
    }

    /// <summary>
    /// True only for a screenBlendMode of exactly 1.
    /// </summary>
    [Exposed] public static bool GetBloomAddMode() => CheckBloom() is { screenBlendMode: 1 };

    [Exposed]
    public static void SetBloomAddMode(bool isOn)
    {
        if (CheckBloom() is { } bloom) bloom.screenBlendMode = isOn ? 1 : 0;
    }

    /// <summary>
    /// Compares with HdrOn alone, so any other mode reads as false, not just HdrOff.
    /// </summary>
    [Exposed] public static bool GetBloomHDRMode() => CheckBloom() is { hdrMode: BloomOptimized.HdrOn };

    /// <summary>
    /// Replaces the mode by HdrOn or HdrOff. Reading false and writing it back therefore turns a
    /// mode other than these two into HdrOff.
    /// </summary>
    [Exposed]
    public static void SetBloomHDRMode(bool isOn)
    {
        if (CheckBloom() is { } bloom) bloom.hdrMode = isOn ? BloomOptimized.HdrOn : BloomOptimized.HdrOff;
    }

    [Exposed] public static int GetBloomBlurIterations() => CheckBloom()?.values.blurIterations ?? 0;

    /// <summary>
    /// Passes the number on as it is. The limits of the setters by type of object do not apply
    /// here.
    /// </summary>
    [Exposed]
    public static void SetBloomBlurIterations(int value)
    {
        if (CheckBloom() is { } bloom) bloom.values.blurIterations = value;
    }

    // ---- Bloom by type of object. Values out of range are ignored ---------------------------------------------

    /// <summary>Returns the bloom component of the main camera, like <see cref="CheckBloom"/>; null if it has none.</summary>
    [Exposed] public static BloomOptimized? CheckMobileBloom() => CheckBloom();

    [Exposed] public static float GetMBloomDefaultThreshold() => CheckBloom()?.values.threshold ?? 0;

    /// <summary>
    /// Accepts 0 to 1.5, both included: 1.5 is stored, while 1.6 leaves the earlier threshold in
    /// place. NaN fails the comparisons and is ignored too. The range is tested first, so a refused
    /// value does not even look for the camera.
    /// </summary>
    [Exposed]
    public static void SetMBloomDefaultThreshold(float threshold)
    {
        if (threshold is >= 0 and <= 1.5f && CheckBloom() is { } bloom) bloom.values.threshold = threshold;
    }

    [Exposed] public static float GetMBloomDefaultIntensity() => CheckBloom()?.values.intensity ?? 0;

    /// <summary>
    /// Accepts 0 to 10, both included. A refused value is not clamped: 12 keeps the old intensity
    /// and does not become 10. Callers that need to know must read the value back.
    /// </summary>
    [Exposed]
    public static void SetMBloomDefaultIntensity(float intensity)
    {
        if (intensity is >= 0 and <= 10 && CheckBloom() is { } bloom) bloom.values.intensity = intensity;
    }

    [Exposed] public static float GetMBloomEffectThreshold() => CheckBloom()?.values.thresholdEF ?? 0;

    /// <summary>
    /// Same limits as the default threshold, but a separate field, so changing one leaves the other
    /// alone.
    /// </summary>
    [Exposed]
    public static void SetMBloomEffectThreshold(float threshold)
    {
        if (threshold is >= 0 and <= 1.5f && CheckBloom() is { } bloom) bloom.values.thresholdEF = threshold;
    }

    [Exposed] public static float GetMBloomEffectIntensity() => CheckBloom()?.values.intensityEF ?? 0;

    [Exposed]
    public static void SetMBloomEffectIntensity(float intensity)
    {
        if (intensity is >= 0 and <= 10 && CheckBloom() is { } bloom) bloom.values.intensityEF = intensity;
    }

    [Exposed] public static float GetMBloomBgThreshold() => CheckBloom()?.values.thresholdBg ?? 0;

    [Exposed]
    public static void SetMBloomBgThreshold(float threshold)
    {
        if (threshold is >= 0 and <= 1.5f && CheckBloom() is { } bloom) bloom.values.thresholdBg = threshold;
    }

    [Exposed] public static float GetMBloomBgIntensity() => CheckBloom()?.values.intensityBg ?? 0;

    [Exposed]
    public static void SetMBloomBgIntensity(float intensity)
    {
        if (intensity is >= 0 and <= 10 && CheckBloom() is { } bloom) bloom.values.intensityBg = intensity;
    }

    [Exposed] public static float GetMBloomCharThreshold() => CheckBloom()?.values.thresholdChar ?? 0;

    [Exposed]
    public static void SetMBloomCharThreshold(float threshold)
    {
        if (threshold is >= 0 and <= 1.5f && CheckBloom() is { } bloom) bloom.values.thresholdChar = threshold;
    }

    [Exposed] public static float GetMBloomCharIntensity() => CheckBloom()?.values.intensityChar ?? 0;

    [Exposed]
    public static void SetMBloomCharIntensity(float intensity)
    {
        if (intensity is >= 0 and <= 10 && CheckBloom() is { } bloom) bloom.values.intensityChar = intensity;
    }

    /// <summary>
    /// 0 can be the real setting or mean that there is no bloom, as with the other numeric getters.
    /// </summary>
    [Exposed] public static float GetMBloomAlphaThreshold() => CheckBloom()?.values.alphaThreshold ?? 0;

    /// <summary>
    /// The upper limit is 1 here, not 1.5 as for the other thresholds: 1.2 is valid there but
    /// ignored here.
    /// </summary>
    [Exposed]
    public static void SetMBloomAlphaThreshold(float threshold)
    {
        if (threshold is >= 0 and <= 1 && CheckBloom() is { } bloom) bloom.values.alphaThreshold = threshold;
    }

    [Exposed] public static int GetMBloomDisplayMode() => CheckBloom()?.displayMode ?? 0;

    /// <summary>
    /// Accepts the six modes 0 to 5. Extend the limit if the component gets another mode, or
    /// scripts cannot select it.
    /// </summary>
    [Exposed]
    public static void SetMBloomDisplayMode(int mode)
    {
        if (mode is >= 0 and <= 5 && CheckBloom() is { } bloom) bloom.displayMode = mode;
    }

    // ---- Ocean -----------------------------------------------------------------------------------------------

    [Exposed] public static OceanRenderer? CheckOcean() => OceanRenderer.Instance.OrNull();

    [Exposed] public static int GetOceanBlendMode() => (int)(CheckOcean()?.BlendMode ?? 0);

    [Exposed]
    public static void SetOceanBlendMode(int blendMode)
    {
        if (CheckOcean() is { } ocean) ocean.BlendMode = (EnvironmentBlend)blendMode;
    }

    /// <summary>
    /// Reads the first grid only, as a sample for all. The list pattern fails for a missing ocean
    /// and for an empty list alike, and both give 0.
    /// </summary>
    [Exposed] public static int GetOceanShaderMode() => CheckOcean()?.Grids is [var first, ..] ? (int)first.WaveMode : 0;

    /// <summary>
    /// Sets the wave mode of every grid, despite the parameter's name. Without an ocean the loop
    /// runs over an empty list.
    /// </summary>
    [Exposed]
    public static void SetOceanShaderMode(int reflectQuality)
    {
        foreach (var grid in CheckOcean()?.Grids ?? []) grid.WaveMode = (WaveMode)reflectQuality;
    }

    [Exposed] public static int GetOceanReflectQuality() => CheckOcean()?.Grids is [var first, ..] ? (int)first.Reflection : 0;

    /// <summary>
    /// Sets all grids, so that the first one, which GetOceanReflectQuality reads, stands for the
    /// rest.
    /// </summary>
    [Exposed]
    public static void SetOceanReflectQuality(int reflectQuality)
    {
        foreach (var grid in CheckOcean()?.Grids ?? []) grid.Reflection = (ReflectionQuality)reflectQuality;
    }

    /// <summary>
    /// Reports whether the object is active in the hierarchy, which need not equal the last value
    /// given to SetOceanEnabled.
    /// </summary>
    [Exposed] public static bool GetOceanEnabled() => CheckOcean()?.GameObject.ActiveInHierarchy ?? false;

    [Exposed] public static void SetOceanEnabled(bool isOn) => CheckOcean()?.GameObject.SetActive(isOn);

    // ---- Distances for level of detail (LOD) and received shadows ----------------------------------------------

    [Exposed] public static float GetShaderLOD1Distance() => ShaderView.Lod1Distance;

    [Exposed] public static float GetShaderLOD2Distance() => ShaderView.Lod2Distance;

    [Exposed] public static float GetShadowReciveDistance() => ShaderView.ShadowReciveDistance;

    /// <summary>
    /// Stores the preference under ShaderView's key and assigns nothing to ShaderView here. What
    /// GetShaderLOD1Distance returns afterwards depends on ShaderView, not on this method.
    /// </summary>
    [Exposed] public static void SetShaderLOD1Distance(float value) => PrefsUtil.SetFloat(ShaderView.MATERIAL_LOD1_DISTANCE_KEY, value);

    [Exposed] public static void SetShaderLOD2Distance(float value) => PrefsUtil.SetFloat(ShaderView.MATERIAL_LOD2_DISTANCE_KEY, value);

    /// <summary>
    /// Stored like the two LOD distances, without a check of the range.
    /// </summary>
    [Exposed] public static void SetShadowReciveDistance(float value) => PrefsUtil.SetFloat(ShaderView.QUALITY_SHADOW_RECIVE_DISTANCE_KEY, value);

}
