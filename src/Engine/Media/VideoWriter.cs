using Engine.Graphics;
using SkiaSharp;

namespace Engine.Media;

/// <summary>Encodes frames as an animated WebP video, for <see cref="VideoPlayer"/>.</summary>
/// <remarks>
/// Each frame is stored completely. With only the differences between frames, areas that hardly change, such as a sky, would show blocks.
/// </remarks>
/// <param name="rate">Frames a second.</param>
/// <param name="quality">0 to 100.</param>
public sealed class VideoWriter(float rate, float quality)
{
    /// <summary>The length of a WebP file's header in bytes. The image data follows.</summary>
    private const int HeaderLength = 12;

    private const byte IsAnimated = 2, ReplacesLast = 2;

    private readonly MemoryStream frames = new();
    private (int Width, int Height) size;

    /// <summary>Appends a texture in <see cref="TextureFormat.Rgba8"/> as a frame. All frames need the same size.</summary>
    public void Add(Texture2D frame)
    {
        size = (frame.Width, frame.Height);
        using var bitmap = new SKBitmap(new SKImageInfo(frame.Width, frame.Height, SKColorType.Rgba8888, SKAlphaType.Opaque));
        var rows = bitmap.GetPixelSpan();
        int length = frame.Width * 4;
        for (int y = 0; y < frame.Height; y++) frame.Data.Slice((frame.Height - 1 - y) * length, length).CopyTo(rows[(y * length)..]);
        using var pixels = bitmap.PeekPixels();
        using var file = pixels.Encode(new SKWebpEncoderOptions(SKWebpEncoderCompression.Lossy, quality));
        WriteChunk(frames, "ANMF", [.. new byte[6], .. Sides(), .. Number((int)(1000 / rate)), ReplacesLast, .. file!.Span[HeaderLength..]]);
    }

    public byte[] Finish()
    {
        var content = new MemoryStream();
        content.Write("WEBP"u8);
        WriteChunk(content, "VP8X", [IsAnimated, 0, 0, 0, .. Sides()]);
        WriteChunk(content, "ANIM", new byte[6]);
        frames.WriteTo(content);
        var result = new MemoryStream();
        WriteChunk(result, "RIFF", content.ToArray());
        return result.ToArray();
    }

    private byte[] Sides() => [.. Number(size.Width - 1), .. Number(size.Height - 1)];

    /// <summary>Returns the value as three bytes in little-endian order.</summary>
    private static byte[] Number(int value) => BitConverter.GetBytes(value)[..3];

    private static void WriteChunk(MemoryStream into, string name, byte[] content)
    {
        into.Write(System.Text.Encoding.ASCII.GetBytes(name));
        into.Write(BitConverter.GetBytes(content.Length));
        into.Write(content);
        if (content.Length % 2 != 0) into.WriteByte(0);
    }
}
