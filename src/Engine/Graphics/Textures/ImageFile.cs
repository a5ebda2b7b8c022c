/*
 * Converts between image files and textures through SkiaSharp, with 8-bit RGBA pixels in between.
 * Decode reads the header, checks the size, decodes the pixels and flips their rows before it
 * fills a texture; EncodePng flips while it copies the pixels out. Decode returns null for data
 * that it can't read.
 */
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine.Graphics;

/// <summary>Reads and writes image files. Their rows start at the top, those of textures at the bottom.</summary>
internal static class ImageFile
{
    /// <summary>The maximum width and height in pixels, as on most GPUs. The size in bytes of larger images could overflow.</summary>
    private const int MaxSide = 16384;

    public static Texture2D? Decode(ReadOnlySpan<byte> file, string name, bool mips, bool isData)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        // Checked before the pixels are allocated. At the limit, 16384 * 16384 * 4 bytes is 1 GiB,
        // which still fits an int.
        if (codec is null || Math.Max(codec.Info.Width, codec.Info.Height) > MaxSide) return null;

        // Unpremultiplied alpha keeps the colour channels independent of alpha, in the byte order
        // of Rgba8.
        var layout = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        var pixels = new byte[layout.BytesSize];
        unsafe
        {
            // A file that is cut short still gives a texture, with whatever could be decoded.
            fixed (byte* into = pixels)
                if (codec.GetPixels(layout, (nint)into) is not (SKCodecResult.Success or SKCodecResult.IncompleteInput)) return null;
        }

        FlipRows(pixels, layout.RowBytes);
        var texture = new Texture2D(layout.Width, layout.Height, TextureFormat.Rgba8, mips, isData) { Name = name };
        texture.SetData(pixels);
        return texture;
    }

    public static byte[] EncodePng(Texture2D texture)
    {
        var pixels = new Color32[texture.Width * texture.Height];
        // Texture row 0 is the bottom one, so it goes to the last row of the image.
        for (int y = 0; y < texture.Height; y++)
            for (int x = 0; x < texture.Width; x++)
                pixels[((texture.Height - 1 - y) * texture.Width) + x] = (Color32)texture.GetPixel(x, y);

        var layout = new SKImageInfo(texture.Width, texture.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        using var image = SKImage.FromPixelCopy(layout, MemoryMarshal.AsBytes(pixels.AsSpan()));
        using var png = image.Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();
    }

    private static void FlipRows(byte[] pixels, int rowLength)
    {
        var spare = new byte[rowLength];
        // Swaps rows from the outside inwards. With three rows, the first and last change places
        // and the middle one stays.
        for (int top = 0, bottom = pixels.Length - rowLength; top < bottom; top += rowLength, bottom -= rowLength)
        {
            pixels.AsSpan(top, rowLength).CopyTo(spare);
            pixels.AsSpan(bottom, rowLength).CopyTo(pixels.AsSpan(top));
            spare.CopyTo(pixels.AsSpan(bottom));
        }
    }
}
