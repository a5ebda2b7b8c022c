using Engine.Graphics;
using SkiaSharp;

namespace Recipes.Pictures;

/// <summary>What pictures that are drawn by paths share.</summary>
internal static class Drawings
{
    /// <summary>Drawings begin with their highest row, textures with their lowest.</summary>
    public static Texture2D ToTexture(this SKBitmap bitmap)
    {
        var texture = new Texture2D(bitmap.Width, bitmap.Height) { Wrap = TextureWrap.Clamp, IsReadable = false };
        for (int row = 0; row < bitmap.Height; row++)
            texture.SetData(0, bitmap.Height - 1 - row, bitmap.Width, 1, bitmap.GetPixelSpan().Slice(row * bitmap.RowBytes, bitmap.Width * 4));
        return texture;
    }

    public static SKColor ToInk(this Color color) => new((byte)(color.R * 255), (byte)(color.G * 255), (byte)(color.B * 255));
}
