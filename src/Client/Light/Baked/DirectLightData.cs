using Engine.Rendering;

namespace KX;

/// <summary>A light that was included in light baking.</summary>
[Record]
public sealed class DirectLightData
{
    public string name = "";
    public LightKind type;
    public Color color;
    public float intensity;
    public LightBaking lightmapBakeType;

    /// <summary>The intensity of the light's indirect part, which surfaces reflect.</summary>
    public float bounceIntensity;
}
