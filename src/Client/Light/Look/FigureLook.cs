namespace KX;

/// <summary>Colour and intensity of the separate light for characters, in scenes that have one.</summary>
[Record]
public record struct FigureLook
{
    public Color charactorLightColor;
    public float charactorLightIntensity;

    /// <summary>Returns the same colour and intensity as the type that is applied to lights.</summary>
    internal readonly SunLook ToSunLook() => new() { sceneLightColor = charactorLightColor, sceneLightIntensity = charactorLightIntensity };
}
