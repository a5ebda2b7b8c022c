/*
 * Carries six ambient colours between a LightingLayer and the scene: the scene trio lives in the
 * render settings, the character trio in GlobalSceneData, which may be missing.
 */
namespace KX;

/// <summary>The ambient light from above, from the sides and from below: for the scene, and for characters.</summary>
[Record]
public record struct AmbientLook : ILightingSetting<AmbientLook>
{
    /// <summary>
    /// Fields here must consist of floats, because Look.Lerp reinterprets the whole struct as a
    /// span of floats and blends each one.
    /// </summary>
    public Color sceneAmbientSky;
    public Color sceneAmbientEquater;
    public Color sceneAmbientGround;
    public Color charactorAmbientSky;
    public Color charactorAmbientEquater;
    public Color charactorAmbientGround;

    static AmbientLook ILightingSetting<AmbientLook>.Read(LitScene scene)
    {
        var now = default(AmbientLook);
        (now.sceneAmbientSky, now.sceneAmbientEquater, now.sceneAmbientGround) = (scene.Settings.AmbientSky, scene.Settings.AmbientEquator, scene.Settings.AmbientGround);
        // Without scene data the character colours keep their default of zero, and Show skips them
        // as well.
        if (scene.Data.OrNull() is { } data) (now.charactorAmbientSky, now.charactorAmbientEquater, now.charactorAmbientGround) = (data.sky, data.middle, data.ground);
        return now;
    }

    readonly void ILightingSetting<AmbientLook>.Show(LitScene scene)
    {
        (scene.Settings.AmbientSky, scene.Settings.AmbientEquator, scene.Settings.AmbientGround) = (sceneAmbientSky, sceneAmbientEquater, sceneAmbientGround);
        if (scene.Data.OrNull() is { } data) (data.sky, data.middle, data.ground) = (charactorAmbientSky, charactorAmbientEquater, charactorAmbientGround);
    }

    readonly AmbientLook ILightingSetting<AmbientLook>.Lerp(in AmbientLook target, float t) => Look.Lerp(this, target, t);
}
