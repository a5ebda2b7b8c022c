/*
 * Carries lighting values in four groups and copies them between the global render settings, a
 * main light and itself. SceneEffectView reads the scene's own values as a backup, notes a
 * preset's flags on it before showing that preset, and later shows the backup, which writes back
 * just the flagged groups.
 */
using Engine.Rendering;

namespace KX.Game;

/// <summary>How a scene is lit. Only the groups whose flags are set count.</summary>
[Record]
public sealed class SceneEffectData
{
    public bool needMainLight;
    public Color mainLightColor;
    public float mainLightIntensity;

    public bool needSkyColor;
    public Color skyColor;
    public Color equatorColor;
    public Color groundColor;

    public bool needReflections;
    public float reflectionIntensity;

    /// <summary>
    /// Decides whether the fog group is written at all, while fog is the value written: needFog
    /// true with fog false turns the scene's fog off.
    /// </summary>
    public bool needFog;
    public bool fog;
    public Color fogColor;
    public float fogStart;
    public float fogEnd;

    /// <summary>Takes what is shown now, with no flag set.</summary>
    internal static SceneEffectData Read(Light? mainLight)
    {
        var settings = RenderSettings.Current;
        return new SceneEffectData
        {
            mainLightColor = mainLight.OrNull()?.Color ?? default, mainLightIntensity = mainLight.OrNull()?.Intensity ?? 0,
            skyColor = settings.AmbientSky, equatorColor = settings.AmbientEquator, groundColor = settings.AmbientGround,
            reflectionIntensity = settings.ReflectionIntensity,
            fog = settings.Fog, fogColor = settings.FogColor, fogStart = settings.FogStart, fogEnd = settings.FogEnd,
        };
    }

    /// <summary>Takes over the flags of something that is shown in its place.</summary>
    internal void Note(SceneEffectData other)
    {
        // Flags only accumulate and the values stay untouched, so after a fog preset and then a
        // sky preset the backup restores both groups.
        needMainLight |= other.needMainLight;
        needSkyColor |= other.needSkyColor;
        needReflections |= other.needReflections;
        needFog |= other.needFog;
    }

    internal void Show(Light? mainLight)
    {
        var settings = RenderSettings.Current;
        // Without a live light this group is skipped, and the others still apply.
        if (needMainLight && mainLight) (mainLight.Color, mainLight.Intensity) = (mainLightColor, mainLightIntensity);
        if (needSkyColor) (settings.AmbientSky, settings.AmbientEquator, settings.AmbientGround) = (skyColor, equatorColor, groundColor);
        if (needReflections) settings.ReflectionIntensity = reflectionIntensity;
        if (needFog) (settings.Fog, settings.FogColor, settings.FogStart, settings.FogEnd) = (fog, fogColor, fogStart, fogEnd);
    }
}
