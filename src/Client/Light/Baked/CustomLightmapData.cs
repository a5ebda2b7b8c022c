using Engine.Rendering;

namespace KX;

/// <summary>Where a renderer lies in the light maps of the scene.</summary>
[Record]
public sealed class CustomLightmapData
{
    public Renderer? render;
    public int lightmapIndex;

    /// <summary>Its scale (x, y) and offset (z, w).</summary>
    public Vector4 lightmapScaleOffset;
}
