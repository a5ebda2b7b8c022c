using Engine.Rendering;

namespace KX;

/// <summary>Assigns renderers to light maps.</summary>
internal static class BakedLight
{
    /// <param name="renderer">Ignored when it has been destroyed.</param>
    /// <param name="map">The index of the light map in the scene.</param>
    /// <param name="placement">Scale in x and y, offset in z and w.</param>
    public static void Assign(Renderer? renderer, int map, Vector4 placement)
    {
        if (renderer) (renderer.LightMapIndex, renderer.LightMapPlacement) = (map, placement);
    }
}
