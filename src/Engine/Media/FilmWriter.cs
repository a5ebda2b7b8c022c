/*
 * Collects pictures as bitmaps and encodes them into one lossy animated WebP, each shown equally
 * long. Add copies the pixels, so the texture may change afterwards. Encode keeps the bitmaps,
 * which Dispose frees, so it must run before that.
 */
using Engine.Graphics;
using SkiaSharp;

namespace Engine.Media;

/// <summary>Makes a film of pictures, for <see cref="VideoPlayer"/>.</summary>
/// <param name="rate">Pictures a second.</param>
public sealed class FilmWriter(float rate) : IDisposable
{
    private readonly List<SKBitmap> pictures = [];

    /// <summary>Adds what a texture in <see cref="TextureFormat.Rgba8"/> shows.</summary>
    public void Add(Texture2D picture)
    {
        var bitmap = new SKBitmap(new SKImageInfo(picture.Width, picture.Height, SKColorType.Rgba8888, SKAlphaType.Opaque));
        var rows = bitmap.GetPixelSpan();
        int length = picture.Width * 4;
        // Reverses the row order, because Skia's bitmaps start at the top: with height 3, source
        // row 2 becomes row 0.
        for (int y = 0; y < picture.Height; y++) picture.Data.Slice((picture.Height - 1 - y) * length, length).CopyTo(rows[(y * length)..]);
        pictures.Add(bitmap);
    }

    /// <param name="quality">0 to 100.</param>
    public byte[] Encode(float quality)
    {
        var shown = TimeSpan.FromSeconds(1 / rate);
        using var film = SKWebpEncoder.EncodeAnimated([.. pictures.Select(picture => new SKWebpEncoderFrame(picture, shown))], new SKWebpEncoderOptions(SKWebpEncoderCompression.Lossy, quality));
        // A null result from the encoder becomes an exception, so callers never receive null.
        return film?.ToArray() ?? throw new InvalidOperationException("These pictures make no film.");
    }

    public void Dispose()
    {
        foreach (var picture in pictures) picture.Dispose();
    }
}
