using Engine.Rendering;

namespace KX;

/// <summary>The light map of a renderer, and the part of it that belongs to the renderer. Applied by <see cref="LightmapInfoBuilder"/>.</summary>
[Record]
public sealed class CustomLightmapData
{
    public Renderer? render;
    public int lightmapIndex;

    /// <summary>The scale (x, y) and offset (z, w) from the renderer's texture coordinates to those of the light map.</summary>
    public Vector4 lightmapScaleOffset;
}
