using Engine.Rendering;

namespace KX;

/// <summary>How the sun shines, and the light for figures alone.</summary>
[Record]
public record struct SunLook : ILook<SunLook>
{
    public Color sceneLightColor;
    public float sceneLightIntensity;
    public Color charactorLightColor;
    public float charactorLightIntensity;

    static SunLook ILook<SunLook>.Read(LitScene scene)
    {
        var now = default(SunLook);
        if (scene.Sun.OrNull() is { } sun) (now.sceneLightColor, now.sceneLightIntensity) = (sun.Color, sun.Intensity);
        if (scene.Figures.OrNull() is { } figures) (now.charactorLightColor, now.charactorLightIntensity) = (figures.Color, figures.Intensity);
        return now;
    }

    readonly void ILook<SunLook>.Show(LitScene scene)
    {
        if (scene.Sun.OrNull() is { } sun) (sun.Color, sun.Intensity) = (sceneLightColor, sceneLightIntensity);
        if (scene.Figures.OrNull() is { } figures) (figures.Color, figures.Intensity) = (charactorLightColor, charactorLightIntensity);
    }

    readonly SunLook ILook<SunLook>.Toward(in SunLook target, float t) => Look.Lerp(this, target, t);
}
