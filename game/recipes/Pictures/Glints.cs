/*
 * Fills a single-channel texture pixel by pixel, turning each position into the number of its
 * quarter and a place from -1 to 1 within it, from which Shade computes the brightness.
 */
using Crafts.Landscape;
using Engine.Graphics;

namespace Recipes.Pictures;

/// <summary>The spots of a lens: a soft one, a disc with a bright rim, a ring, and a star. A quarter of the picture each.</summary>
public sealed class Glints : Recipe<Texture2D>
{
    public int Size = 256;

    protected override Texture2D Build(RecipeContext context)
    {
        // Size should be even, or the last column and row would fall outside the four quarters.
        int half = Size / 2;
        var texture = new Texture2D(Size, Size, TextureFormat.R8, isData: true) { Wrap = TextureWrap.Clamp };
        byte[] pixels = new byte[Size * Size];
        for (int i = 0; i < pixels.Length; i++)
        {
            int x = i % Size, y = i / Size;
            var place = new Vector2((x % half) + 0.5f, (y % half) + 0.5f) / (half / 2f) - Vector2.One;
            // Clamping has to precede the cast to a byte, since the star reaches 1 + 0.5 = 1.5 at
            // its centre.
            pixels[i] = (byte)(255 * Math.Clamp(Shade((x / half) + (2 * (y / half)), place), 0, 1));
        }

        texture.SetData(pixels);
        return texture;
    }

    private static float Shade(int kind, Vector2 place)
    {
        float far = place.Length(), inside = Relief.Ease(0.98f, 0.9f, far);
        return kind switch
        {
            0 => MathF.Pow(MathF.Max(0, 1 - far), 2),
            1 => inside * (0.25f + (0.35f * MathF.Pow(far, 4))),
            2 => Relief.Ease(0.1f, 0, MathF.Abs(far - 0.82f)) * 0.6f,
            _ => MathF.Pow(MathF.Max(0, 1 - far), 3) + (0.5f * MathF.Max(0, 1 - (MathF.Abs(place.X * place.Y) * 60) - far)),
        };
    }
}
