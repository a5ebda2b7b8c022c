using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>The engine's built-in materials.</summary>
public static class BuiltInMaterials
{
    /// <summary>A lit white surface.</summary>
    public static Material Lit => field ? field! : field = new Material(Shader.Find("Engine/Lit")) { Name = "Lit" };

    /// <summary>Shows a texture unlit, with its transparency.</summary>
    public static Material Sprite => field ? field! : field = new Material(Shader.Find("Engine/Sprite")) { Name = "Sprite" };

    /// <summary>Soft dots, affected by light and fog.</summary>
    public static Material Particle => field ? field! : field = CreateParticle();

    internal static Material Finish => field ? field! : field = new Material(Shader.Find("Engine/Finish")) { Name = "Finish" };

    /// <summary>Copies a depth texture to the depth of the render target.</summary>
    internal static Material Depth => field ? field! : field = new Material(Shader.Find("Engine/Depth")) { Name = "Depth" };

    internal static Material Sky => field ? field! : field = new Material(Shader.Find("Engine/Sky")) { Name = "Sky" };

    private static Material CreateParticle()
    {
        const int size = 32;
        var dot = new Texture2D(size, size) { Name = "Dot", Wrap = TextureWrap.Clamp };
        for (int i = 0; i < size * size; i++)
        {
            var place = new Vector2((i % size) + 0.5f, (i / size) + 0.5f) / size;
            dot.SetPixel(i % size, i / size, Color.White.WithAlpha(Mathx.SmoothStep(1 - (2 * Vector2.Distance(place, new Vector2(0.5f))))));
        }

        var material = new Material(Shader.Find("Engine/Particle")) { Name = "Particle" };
        material.SetTexture(BuiltInIds.MainTexture, dot);
        return material;
    }
}
