namespace KX;

/// <summary>Colour and intensity of the separate light for characters, in scenes that have one.</summary>
[Record]
public record struct FigureLook
{
    public Color charactorLightColor;
    public float charactorLightIntensity;

    /// <summary>Converts the values to a <see cref="SunLook"/>, which can be applied to any light.</summary>
    internal readonly SunLook ToSunLook() => new() { sceneLightColor = charactorLightColor, sceneLightIntensity = charactorLightIntensity };
}
