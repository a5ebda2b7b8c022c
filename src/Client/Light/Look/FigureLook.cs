namespace KX;

/// <summary>Colour and intensity of the separate light for characters, in scenes that have one.</summary>
[Record]
public record struct FigureLook : ILightingSetting<FigureLook>
{
    public Color charactorLightColor;
    public float charactorLightIntensity;

    static FigureLook ILightingSetting<FigureLook>.Read(LitScene scene) =>
        scene.Figures.OrNull() is { } light ? new() { charactorLightColor = light.Color, charactorLightIntensity = light.Intensity } : default;

    readonly void ILightingSetting<FigureLook>.Show(LitScene scene)
    {
        if (scene.Figures.OrNull() is { } light) (light.Color, light.Intensity) = (charactorLightColor, charactorLightIntensity);
    }

    readonly FigureLook ILightingSetting<FigureLook>.Lerp(in FigureLook target, float t) => Look.Lerp(this, target, t);
}
