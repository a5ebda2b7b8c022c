using Engine.Graphics;

namespace Recipes.Pictures;

/// <summary>A particle texture, white on transparent: a ragged puff, or a leaf with its vein if <see cref="Leaf"/> is true.</summary>
public sealed class Mote : Recipe<Texture2D>
{
    public int Size = 64;
    public bool Leaf;
    public int Seed = 1;

    protected override Texture2D Build(RecipeContext context)
    {
        var texture = new Texture2D(Size, Size, mips: true) { Wrap = TextureWrap.Clamp, IsReadable = false };
        var noise = new Noise(Seed);
        var pixels = new Color32[Size * Size];
        for (int i = 0; i < pixels.Length; i++)
        {
            var place = ((new Vector2(i % Size, i / Size) + new Vector2(0.5f)) / Size * 2) - Vector2.One;
            pixels[i] = (Color32)(Leaf ? LeafAt(place) : PuffAt(place, noise));
        }

        texture.SetPixels(pixels);
        return texture;
    }

    /// <summary>Returns the colour of the puff: opaque in its centre, with lumps at the edge, and lit from above.</summary>
    private static Color PuffAt(Vector2 place, Noise noise)
    {
        float edge = 0.72f + (0.22f * noise.Fractal(new Vector3(place * 2.2f, 0.5f), 3));
        float alpha = Mathx.SmoothStep((edge - place.Length()) * 3.2f);
        return (Color.White * (0.88f + (0.12f * place.Y))).WithAlpha(alpha);
    }

    private static Color LeafAt(Vector2 place)
    {
        // Two arcs that meet in a point at both ends.
        float width = 0.46f * (1 - (place.Y * place.Y)) * (1 + (0.25f * place.Y));
        float inside = Math.Clamp((width - MathF.Abs(place.X)) * 16, 0, 1);
        float vein = Math.Clamp((0.05f - MathF.Abs(place.X)) * 30, 0, 1);
        return (Color.White * (place.X > 0 ? 1 : 0.88f) * (1 - (0.22f * vein))).WithAlpha(inside);
    }
}
