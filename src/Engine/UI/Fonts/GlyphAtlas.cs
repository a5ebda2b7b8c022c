using Engine.Graphics;
using SkiaSharp;

namespace Engine.UI.Fonts;

/// <summary>The glyph atlas: one texture for all text. Glyphs are added when they are first used.</summary>
/// <remarks>
/// Glyphs are packed in shelves: rows with the height of their first glyph. A full texture grows, and at its maximum size it is
/// cleared. Both change texture coordinates and increase <see cref="Generation"/>.
/// </remarks>
internal sealed class GlyphAtlas
{
    private const int FirstSize = 1024;
    private const int MaxSize = 4096;
    private const int Gap = 1;

    private record struct Shelf(int Y, int Height, int Used);

    private record struct Slot(short X, short Y, short Width, short Height, short Left, short Top);

    private readonly Dictionary<GlyphKey, Slot> slots = [];
    private readonly List<Shelf> shelves = [];
    private readonly SKFont font = new() { Subpixel = true, Edging = SKFontEdging.Antialias, LinearMetrics = true };
    private readonly SKPaint fill = new() { IsAntialias = true, Color = SKColors.White };
    private readonly SKPaint stroke = new()
    {
        IsAntialias = true,
        Color = SKColors.White,
        Style = SKPaintStyle.StrokeAndFill,
        StrokeJoin = SKStrokeJoin.Round,
    };
    private int reportedGeneration;
    private SKBitmap sheet = new(new SKImageInfo(256, 256, SKColorType.Alpha8));
    private SKCanvas canvas;

    public GlyphAtlas() => canvas = new SKCanvas(sheet);

    public static GlyphAtlas Shared { get; } = new();

    public int Size { get; private set; } = FirstSize;

    /// <summary>The texture, with one byte per pixel: the coverage by a glyph. Replaced by a larger one when the atlas grows.</summary>
    public Texture2D Texture { get; private set; } = CreateTexture(FirstSize);

    /// <summary>Increases whenever texture coordinates have changed, so that cached ones can be updated.</summary>
    public int Generation { get; private set; }

    public GlyphImage Get(in GlyphKey key)
    {
        if (!slots.TryGetValue(key, out var slot))
        {
            slots[key] = slot = Draw(key);
            if (Generation != reportedGeneration)
            {
                reportedGeneration = Generation;
                Font.OnTextureRebuilt();
            }
        }

        float scale = 1f / Size;
        return new GlyphImage(slot.Left, slot.Top, slot.Width, slot.Height,
            slot.X * scale, slot.Y * scale, slot.Width * scale, slot.Height * scale);
    }

    // ---- Rendering a glyph -----------------------------------------------------------------------------------

    private Slot Draw(in GlyphKey key)
    {
        font.Typeface = key.Face.Typeface;
        font.Size = key.Size;
        font.Embolden = (key.SyntheticStyle & FontStyle.Bold) != 0;
        font.SkewX = (key.SyntheticStyle & FontStyle.Italic) != 0 ? -0.2f : 0;
        // Hinting keeps the horizontal strokes of small text sharp; large text looks better without it.
        font.Hinting = key.Size < 40 ? SKFontHinting.Slight : SKFontHinting.None;
        stroke.StrokeWidth = key.Outline / 8f;
        var paint = key.Outline > 0 ? stroke : fill;

        Span<SKRect> bounds = stackalloc SKRect[1];
        font.GetGlyphWidths([key.Glyph], [], bounds, paint);
        if (bounds[0].Width <= 0 || bounds[0].Height <= 0) return default;

        float shift = key.Shift / 4f;
        int left = (int)MathF.Floor(bounds[0].Left + shift) - 1;
        int top = (int)MathF.Floor(bounds[0].Top) - 1;
        int width = (int)MathF.Ceiling(bounds[0].Right + shift) + 1 - left;
        int height = (int)MathF.Ceiling(bounds[0].Bottom) + 1 - top;
        if (!Reserve(width, height, out int x, out int y)) return default;

        ReserveSheet(width, height);
        if (key.Face.HasColors) RasteriseColored(key.Glyph, paint, shift - left, -top, width, height);
        else Rasterise(canvas, key.Glyph, paint, shift - left, -top);
        CopyToTexture(x, y, width, height);
        return new Slot((short)x, (short)y, (short)width, (short)height, (short)left, (short)-top);
    }

    private void ReserveSheet(int width, int height)
    {
        if (sheet.Width >= width && sheet.Height >= height) return;
        canvas.Dispose();
        sheet.Dispose();
        sheet = new SKBitmap(new SKImageInfo(width * 2, height * 2, SKColorType.Alpha8));
        canvas = new SKCanvas(sheet);
    }

    /// <summary>
    /// Renders a glyph that may be a coloured image, such as an emoji. Its brightness becomes the coverage: by its opacity alone, every smiley would
    /// be a blank disc.
    /// </summary>
    private void RasteriseColored(ushort glyph, SKPaint paint, float x, float y, int width, int height)
    {
        using var image = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using (var imageCanvas = new SKCanvas(image)) Rasterise(imageCanvas, glyph, paint, x, y);
        ReadOnlySpan<byte> colors = image.GetPixelSpan();
        var coverage = sheet.GetPixelSpan();
        for (int row = 0; row < height; row++)
        {
            for (int column = 0; column < width; column++)
            {
                var pixel = colors[((row * image.RowBytes) + (column * 4))..];
                coverage[(row * sheet.RowBytes) + column] = Math.Max(pixel[0], Math.Max(pixel[1], pixel[2]));
            }
        }
    }

    private void Rasterise(SKCanvas canvas, ushort glyph, SKPaint paint, float x, float y)
    {
        canvas.Clear(SKColors.Transparent);
        using var builder = new SKTextBlobBuilder();
        builder.AddRun([glyph], font, SKPoint.Empty);
        using var blob = builder.Build();
        canvas.DrawText(blob, x, y, paint);
        canvas.Flush();
    }

    /// <summary>Copies the rendered glyph into the texture, with its lower left pixel at (x, y).</summary>
    private void CopyToTexture(int x, int y, int width, int height)
    {
        var source = sheet.GetPixelSpan();
        // The first row of the rendered glyph is the top one, that of the texture the bottom one.
        for (int row = 0; row < height; row++)
            Texture.SetData(x, y + height - 1 - row, width, 1, source.Slice(row * sheet.RowBytes, width));
    }

    // ---- Packing ---------------------------------------------------------------------------------------------

    private bool Reserve(int width, int height, out int x, out int y)
    {
        while (!TryReserve(width, height, out x, out y))
        {
            if (width + Gap > MaxSize || height + Gap > MaxSize) return false;
            if (Size < MaxSize) Grow();
            else Clear();
        }

        return true;
    }

    private bool TryReserve(int width, int height, out int x, out int y)
    {
        int best = -1;
        for (int i = 0; i < shelves.Count; i++)
        {
            var shelf = shelves[i];
            if (shelf.Height < height || shelf.Height > height + (height / 3) + 2 || shelf.Used + width + Gap > Size) continue;
            if (best < 0 || shelf.Height < shelves[best].Height) best = i;
        }

        if (best < 0)
        {
            int bottom = shelves.Count == 0 ? 0 : shelves[^1].Y + shelves[^1].Height + Gap;
            if (bottom + height + Gap > Size || width + Gap > Size)
            {
                (x, y) = (0, 0);
                return false;
            }

            best = shelves.Count;
            shelves.Add(new Shelf(bottom, height, 0));
        }

        (x, y) = (shelves[best].Used, shelves[best].Y);
        shelves[best] = shelves[best] with { Used = x + width + Gap };
        return true;
    }

    private void Grow()
    {
        var old = Texture;
        Size *= 2;
        Texture = CreateTexture(Size);
        Texture.SetData(0, 0, old.Width, old.Height, old.Data);
        EngineObject.DestroyNow(old);
        Generation++;
    }

    /// <summary>Removes all glyphs, which invalidates texture coordinates.</summary>
    internal void Clear()
    {
        slots.Clear();
        shelves.Clear();
        // The gaps between new glyphs must not contain parts of old ones.
        Span<byte> empty = stackalloc byte[Size];
        for (int row = 0; row < Size; row++) Texture.SetData(0, row, Size, 1, empty);
        Generation++;
    }

    private static Texture2D CreateTexture(int size)
    {
        var texture = new Texture2D(size, size, TextureFormat.R8, isData: true) { Name = "Glyphs", Wrap = TextureWrap.Clamp };
        texture.SetData(new byte[size * size]);
        return texture;
    }
}
