using Engine.Rendering;

namespace KX;

/// <summary>The ambient light and fog settings at the time of light baking.</summary>
[Record]
public sealed class LightSettingData
{
    public int ambientMode;
    public Color ambientLight;
    public Color ambientSkyColor;
    public Color ambientEquatorColor;
    public Color ambientGroundColor;
    public float ambientIntensity;
    public bool fog;
    public FogMode fogMode;
    public Color fogColor;
    public float fogStartDistance;
    public float fogEndDistance;
    public float fogDensity;
}
