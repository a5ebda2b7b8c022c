namespace KX;

/// <summary>How the light for figures alone shines, in scenes that have one.</summary>
[Record]
public record struct FigureLook : ILook<FigureLook>
{
    public Color charactorLightColor;
    public float charactorLightIntensity;

    static FigureLook ILook<FigureLook>.Read(LitScene scene) =>
        scene.Figures.OrNull() is { } light ? new() { charactorLightColor = light.Color, charactorLightIntensity = light.Intensity } : default;

    readonly void ILook<FigureLook>.Show(LitScene scene)
    {
        if (scene.Figures.OrNull() is { } light) (light.Color, light.Intensity) = (charactorLightColor, charactorLightIntensity);
    }

    readonly FigureLook ILook<FigureLook>.Toward(in FigureLook target, float t) => Look.Lerp(this, target, t);
}
