namespace KX;

/// <summary>What the sky is painted with, behind clouds and mountains.</summary>
[Record]
public record struct SkyLook : ILook<SkyLook>
{
    public Color skyColor;

    static SkyLook ILook<SkyLook>.Read(LitScene scene) => new() { skyColor = scene.Settings.SkyColor };

    readonly void ILook<SkyLook>.Show(LitScene scene) => scene.Settings.SkyColor = skyColor;

    readonly SkyLook ILook<SkyLook>.Toward(in SkyLook target, float t) => Look.Lerp(this, target, t);
}
