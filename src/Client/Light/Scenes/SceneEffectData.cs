namespace KX.Game;

/// <summary>An alternative lighting of a scene. Changes only the parts whose "need" field is true.</summary>
[Record]
public sealed class SceneEffectData
{
    public bool needMainLight;
    public Color mainLightColor;
    public float mainLightIntensity;
    public bool needSkyColor;
    public Color skyColor;
    public Color equatorColor;
    public Color groundColor;

    /// <summary>Only stored, without an effect, as is <see cref="reflectionIntensity"/>.</summary>
    public bool needReflections;
    public float reflectionIntensity;
    public bool needFog;
    public bool fog;
    public Color fogColor;
    public float fogStart;
    public float fogEnd;

    internal LookChange Look => new()
    {
        Sun = needMainLight ? new SunLook { sceneLightColor = mainLightColor, sceneLightIntensity = mainLightIntensity } : null,
        Ambient = needSkyColor ? new AmbientLook { sceneAmbientSky = skyColor, sceneAmbientEquater = equatorColor, sceneAmbientGround = groundColor } : null,
        Fog = needFog ? FogSetting.Between(fogStart, fogEnd, 1, fogColor) with { active = fog } : null,
    };
}
