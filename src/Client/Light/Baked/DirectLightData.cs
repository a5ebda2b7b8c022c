using Engine.Rendering;

namespace KX;

/// <summary>A light that took part in baking.</summary>
[Record]
public sealed class DirectLightData
{
    public string name = "";
    public LightKind type;
    public Color color;
    public float intensity;
    public LightBaking lightmapBakeType;

    /// <summary>How strongly its light came back from surfaces.</summary>
    public float bounceIntensity;
}
