namespace KX;

/// <summary>The background colour of the sky, behind clouds and mountains.</summary>
[Record]
public record struct SkyLook : ILightingSetting<SkyLook>
{
    public Color skyColor;

    static SkyLook ILightingSetting<SkyLook>.Read(LitScene scene) => new() { skyColor = scene.Settings.SkyColor };

    readonly void ILightingSetting<SkyLook>.Show(LitScene scene) => scene.Settings.SkyColor = skyColor;

    readonly SkyLook ILightingSetting<SkyLook>.Lerp(in SkyLook target, float t) => Look.Lerp(this, target, t);
}
