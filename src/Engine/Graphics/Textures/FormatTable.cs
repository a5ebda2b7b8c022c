/*
 * Maps each texture format to what OpenGL needs for allocating and uploading it, and computes
 * image sizes from that. The static constructor fills an array through Set, and Of looks entries
 * up by the number of the enum value. Textures use the result both to validate the length of their
 * data and to choose between plain and compressed uploads.
 */
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>The OpenGL equivalents of a texture format, and the size of a pixel (or a compressed block of 4x4) in bytes.</summary>
/// <param name="Encoded">The internal format for colours in sRGB; <paramref name="Plain"/> if there is none.</param>
internal readonly record struct FormatInfo(InternalFormat Plain, InternalFormat Encoded, PixelFormat Layout, PixelType Type, int Bytes, bool IsCompressed = false)
{
    public InternalFormat Internal(bool encoded) => encoded ? Encoded : Plain;

    /// <summary>
    /// Compressed sizes round up to whole blocks: 5x5 pixels in Bc1 take 2 * 2 blocks of 8 bytes,
    /// so 32. A size beyond the range of int throws an OverflowException instead of wrapping:
    /// 16384x16384 in Rgba32F would be 4 GiB.
    /// </summary>
    public int SizeOf(int width, int height) =>
        checked(IsCompressed ? (width + 3) / 4 * ((height + 3) / 4) * Bytes : width * height * Bytes);
}

internal static class FormatTable
{
    /// <summary>
    /// Indexed by enum value, so the values must run from 0 without gaps.
    /// </summary>
    private static readonly FormatInfo[] infos = new FormatInfo[Enum.GetValues<TextureFormat>().Length];

    /// <summary>
    /// A new format needs a line here. Without one its entry stays at the default, with 0 bytes per
    /// pixel.
    /// </summary>
    static FormatTable()
    {
        Set(TextureFormat.Rgba8, InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte, 4, InternalFormat.Srgb8Alpha8);
        Set(TextureFormat.Rgb8, InternalFormat.Rgb8, PixelFormat.Rgb, PixelType.UnsignedByte, 3, InternalFormat.Srgb8);
        Set(TextureFormat.R8, InternalFormat.R8, PixelFormat.Red, PixelType.UnsignedByte, 1);
        Set(TextureFormat.Rg8, InternalFormat.RG8, PixelFormat.RG, PixelType.UnsignedByte, 2);
        Set(TextureFormat.R16, InternalFormat.R16, PixelFormat.Red, PixelType.UnsignedShort, 2);
        // Red is in the highest five bits of the 16-bit value.
        Set(TextureFormat.Rgb565, InternalFormat.Rgb565, PixelFormat.Rgb, PixelType.UnsignedShort565, 2);
        // The reversed type puts red in the lowest ten bits and alpha in the highest two.
        Set(TextureFormat.Rgb10A2, InternalFormat.Rgb10A2, PixelFormat.Rgba, PixelType.UnsignedInt2101010Rev, 4);
        Set(TextureFormat.R16F, InternalFormat.R16f, PixelFormat.Red, PixelType.HalfFloat, 2);
        Set(TextureFormat.R32F, InternalFormat.R32f, PixelFormat.Red, PixelType.Float, 4);
        Set(TextureFormat.Rg16F, InternalFormat.RG16f, PixelFormat.RG, PixelType.HalfFloat, 4);
        Set(TextureFormat.Rgba16F, InternalFormat.Rgba16f, PixelFormat.Rgba, PixelType.HalfFloat, 8);
        Set(TextureFormat.Rgba32F, InternalFormat.Rgba32f, PixelFormat.Rgba, PixelType.Float, 16);
        Set(TextureFormat.R11G11B10F, InternalFormat.R11fG11fB10f, PixelFormat.Rgb, PixelType.UnsignedInt10f11f11fRev, 4);
        // For compressed formats the byte count is for a block of 4x4 pixels, so 8 means half a
        // byte per pixel.
        Set(TextureFormat.Bc1, InternalFormat.CompressedRgbaS3TCDxt1Ext, PixelFormat.Rgba, PixelType.UnsignedByte, 8, InternalFormat.CompressedSrgbAlphaS3TCDxt1Ext, true);
        Set(TextureFormat.Bc3, InternalFormat.CompressedRgbaS3TCDxt5Ext, PixelFormat.Rgba, PixelType.UnsignedByte, 16, InternalFormat.CompressedSrgbAlphaS3TCDxt5Ext, true);
        Set(TextureFormat.Bc4, InternalFormat.CompressedRedRgtc1, PixelFormat.Red, PixelType.UnsignedByte, 8, compressed: true);
        Set(TextureFormat.Bc5, InternalFormat.CompressedRGRgtc2, PixelFormat.RG, PixelType.UnsignedByte, 16, compressed: true);
        Set(TextureFormat.Bc7, InternalFormat.CompressedRgbaBptcUnorm, PixelFormat.Rgba, PixelType.UnsignedByte, 16, InternalFormat.CompressedSrgbAlphaBptcUnorm, true);
        // Depth takes 24 bits and stencil 8, packed into one 32-bit value.
        Set(TextureFormat.Depth, InternalFormat.Depth24Stencil8, PixelFormat.DepthStencil, PixelType.UnsignedInt248, 4);
        Set(TextureFormat.ShadowMap, InternalFormat.DepthComponent16, PixelFormat.DepthComponent, PixelType.UnsignedShort, 2);
    }

    public static FormatInfo Of(TextureFormat format) => infos[(int)format];

    /// <summary>
    /// Without an sRGB variant, Encoded repeats the plain format, so callers can ask for either one
    /// with any format.
    /// </summary>
    private static void Set(TextureFormat format, InternalFormat plain, PixelFormat layout, PixelType type, int bytes,
        InternalFormat? encoded = null, bool compressed = false) =>
        infos[(int)format] = new FormatInfo(plain, encoded ?? plain, layout, type, bytes, compressed);
}
