using Engine.Graphics;
using SkiaSharp;

namespace Recipes.Pictures;

/// <summary>Functions for textures that are drawn with vector paths.</summary>
internal static class Drawings
{
    /// <summary>Creates a texture from a bitmap. Flips the rows, since bitmaps begin at the top and textures at the bottom.</summary>
    public static Texture2D ToTexture(this SKBitmap bitmap)
    {
        var texture = new Texture2D(bitmap.Width, bitmap.Height) { Wrap = TextureWrap.Clamp, IsReadable = false };
        for (int row = 0; row < bitmap.Height; row++)
            texture.SetData(0, bitmap.Height - 1 - row, bitmap.Width, 1, bitmap.GetPixelSpan().Slice(row * bitmap.RowBytes, bitmap.Width * 4));
        return texture;
    }

    /// <summary>Parses a path in the syntax of SVG. Throws a <see cref="RecipeException"/> if it is invalid.</summary>
    public static SKPath ParsePath(string path) => SKPath.ParseSvgPathData(path) ?? throw new RecipeException($"\"{path}\" is no SVG path.");

    public static SKColor ToInk(this Color color) => new((byte)(color.R * 255), (byte)(color.G * 255), (byte)(color.B * 255));
}
