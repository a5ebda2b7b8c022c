/*
 * Copies the scene's light, ambient and fog values into one VariableSceneData, and writes such a
 * set back to the live objects. SceneVolumes calls Read once on entering, to keep what it must
 * restore later, and again in each blend step, where the result is moved toward a target and
 * handed to Show. Both methods must cover the same fields and skip the same missing objects.
 */
using Engine.Rendering;

namespace KX;

/// <summary>All in a scene that volumes change. What is missing or gone is left out.</summary>
internal sealed record LitScene(Light? SceneLight, Light? CharactorLight, RenderSettings Settings, GlobalSceneData? Data)
{
    public VariableSceneData Read()
    {
        // Fields of a missing light or Data stay zero. Show skips that same object, so the zeros
        // are not applied to anything.
        var now = new VariableSceneData
        {
            sceneAmbientSky = Settings.AmbientSky,
            sceneAmbientEquater = Settings.AmbientEquator,
            sceneAmbientGround = Settings.AmbientGround,
        };
        if (SceneLight) (now.sceneLightColor, now.sceneLightIntensity) = (SceneLight.Color, SceneLight.Intensity);
        if (CharactorLight) (now.charactorLightColor, now.charactorLightIntensity) = (CharactorLight.Color, CharactorLight.Intensity);
        if (!Data) return now;
        (now.charactorAmbientSky, now.charactorAmbientEquater, now.charactorAmbientGround) = (Data.sky, Data.middle, Data.ground);
        (now.fogStart, now.fogEnd, now.fogPow, now.fogColor) = (Data.fogStart, Data.fogEnd, Data.fogPow, Data.fogColor);
        (now.heightFogStart, now.heightFogEnd, now.heightFogRoot, now.heightFogColor) = (Data.heightStart, Data.heightEnd, Data.rootHeight, Data.heightFogColor);
        return now;
    }

    /// <summary>
    /// A field set here but not filled by Read would blend from zero: with a target of 2 and t =
    /// 0.1, it would be set to 0.2.
    /// </summary>
    public void Show(in VariableSceneData wanted)
    {
        (Settings.AmbientSky, Settings.AmbientEquator, Settings.AmbientGround) = (wanted.sceneAmbientSky, wanted.sceneAmbientEquater, wanted.sceneAmbientGround);
        if (SceneLight) (SceneLight.Color, SceneLight.Intensity) = (wanted.sceneLightColor, wanted.sceneLightIntensity);
        if (CharactorLight) (CharactorLight.Color, CharactorLight.Intensity) = (wanted.charactorLightColor, wanted.charactorLightIntensity);
        if (!Data) return;
        (Data.sky, Data.middle, Data.ground) = (wanted.charactorAmbientSky, wanted.charactorAmbientEquater, wanted.charactorAmbientGround);
        (Data.fogStart, Data.fogEnd, Data.fogPow, Data.fogColor) = (wanted.fogStart, wanted.fogEnd, wanted.fogPow, wanted.fogColor);
        (Data.heightStart, Data.heightEnd, Data.rootHeight, Data.heightFogColor) = (wanted.heightFogStart, wanted.heightFogEnd, wanted.heightFogRoot, wanted.heightFogColor);
    }
}
