namespace KX;

/// <summary>How the sun shines.</summary>
[Record]
public record struct SunLook : ILook<SunLook>
{
    public Color sceneLightColor;
    public float sceneLightIntensity;

    static SunLook ILook<SunLook>.Read(LitScene scene) =>
        scene.Sun.OrNull() is { } sun ? new() { sceneLightColor = sun.Color, sceneLightIntensity = sun.Intensity } : default;

    readonly void ILook<SunLook>.Show(LitScene scene)
    {
        if (scene.Sun.OrNull() is { } sun) (sun.Color, sun.Intensity) = (sceneLightColor, sceneLightIntensity);
    }

    readonly SunLook ILook<SunLook>.Toward(in SunLook target, float t) => Look.Lerp(this, target, t);
}
