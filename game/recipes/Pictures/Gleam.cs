using Engine.Graphics;

namespace Recipes.Pictures;

/// <summary>A soft round light, white on transparent.</summary>
public sealed class Gleam : Recipe<Texture2D>
{
    public int Size = 64;

    /// <summary>Exponent with which the light fades from its centre to its edge: 1 for evenly, more for a smaller core.</summary>
    public float Falloff = 2.2f;

    protected override Texture2D Build(RecipeContext context)
    {
        var texture = new Texture2D(Size, Size, mips: true) { Wrap = TextureWrap.Clamp, IsReadable = false };
        var pixels = new Color32[Size * Size];
        for (int i = 0; i < pixels.Length; i++)
        {
            var place = ((new Vector2(i % Size, i / Size) + new Vector2(0.5f)) / Size * 2) - Vector2.One;
            pixels[i] = (Color32)Color.White.WithAlpha(MathF.Pow(Math.Max(0, 1 - place.Length()), Falloff));
        }

        texture.SetPixels(pixels);
        return texture;
    }
}
