using Engine.Rendering;

namespace KX;

/// <summary>The position of a renderer in the light maps of the scene.</summary>
[Record]
public sealed class CustomLightmapData
{
    public Renderer? render;
    public int lightmapIndex;

    /// <summary>Scale in x and y, offset in z and w.</summary>
    public Vector4 lightmapScaleOffset;
}
