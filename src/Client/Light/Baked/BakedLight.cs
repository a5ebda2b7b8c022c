using Engine.Rendering;

namespace KX;

/// <summary>Tells renderers where their baked light lies.</summary>
internal static class BakedLight
{
    /// <param name="renderer">One that is gone since is left out.</param>
    /// <param name="map">Which of the scene's light maps.</param>
    /// <param name="placement">Scale in x and y, offset in z and w.</param>
    public static void Put(Renderer? renderer, int map, Vector4 placement)
    {
        if (renderer) (renderer.LightMapIndex, renderer.LightMapPlacement) = (map, placement);
    }
}
