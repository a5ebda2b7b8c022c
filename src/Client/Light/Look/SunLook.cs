/*
 * Moves colour and intensity between a LightingLayer and the light that LitScene.Light holds,
 * which may also be the characters' light, through FigureLook.ToSunLook.
 */
namespace KX;

/// <summary>Colour and intensity of a light, usually the sun.</summary>
[Record]
public record struct SunLook : ILightingSetting<SunLook>
{
    public Color sceneLightColor;
    public float sceneLightIntensity;

    /// <summary>
    /// Without a light the result is default, so the intensity is 0.
    /// </summary>
    static SunLook ILightingSetting<SunLook>.Read(LitScene scene) =>
        scene.Light.OrNull() is { } sun ? new() { sceneLightColor = sun.Color, sceneLightIntensity = sun.Intensity } : default;

    readonly void ILightingSetting<SunLook>.Show(LitScene scene)
    {
        if (scene.Light.OrNull() is { } sun) (sun.Color, sun.Intensity) = (sceneLightColor, sceneLightIntensity);
    }

    readonly SunLook ILightingSetting<SunLook>.Lerp(in SunLook target, float t) => Look.Lerp(this, target, t);
}
