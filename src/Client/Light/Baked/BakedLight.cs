using Engine.Rendering;

namespace KX;

/// <summary>Assigns renderers to light maps.</summary>
internal static class BakedLight
{
    /// <summary>Sets the light map of a renderer, and the part of it that belongs to the renderer.</summary>
    /// <param name="renderer">Ignored when it has been destroyed.</param>
    /// <param name="map">The index of the light map in the scene.</param>
    /// <param name="placement">The scale (x, y) and offset (z, w) from the renderer's texture coordinates to those of the light map.</param>
    public static void Assign(Renderer? renderer, int map, Vector4 placement)
    {
        if (renderer) (renderer.LightMapIndex, renderer.LightMapPlacement) = (map, placement);
    }
}
