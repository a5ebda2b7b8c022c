using SkiaSharp;

namespace Engine.UI.Fonts;

/// <summary>One cut of a typeface, with what the layout asks of its glyphs. All lengths are in parts of the font size.</summary>
internal sealed class FontFace
{
    /// <summary>Glyphs are measured at this size, large enough for their widths not to be rounded.</summary>
    private const float MeasureSize = 1024;

    private static int lastId;

    private readonly Dictionary<int, (ushort Glyph, float Advance)> glyphs = [];
    private readonly Dictionary<int, float> kernings = [];
    private readonly SKFont measure;
    private readonly bool hasKerning;

    public FontFace(SKTypeface typeface)
    {
        Typeface = typeface;
        measure = new SKFont(typeface, MeasureSize) { Hinting = SKFontHinting.None, Subpixel = true, LinearMetrics = true };
        measure.GetFontMetrics(out var metrics);
        // What the font wants between lines lies half above and half below each.
        Ascent = (-metrics.Ascent + (metrics.Leading / 2)) / MeasureSize;
        Descent = (metrics.Descent + (metrics.Leading / 2)) / MeasureSize;
        hasKerning = typeface.GetTableSize(0x6B65726E) > 0;
    }

    public int Id { get; } = Interlocked.Increment(ref lastId);

    public SKTypeface Typeface { get; }

    /// <summary>The bytes of its file, wherever that comes from.</summary>
    public long FileLength
    {
        get
        {
            using var file = Typeface.OpenStream();
            return file.Length;
        }
    }

    public float Ascent { get; }

    public float Descent { get; }

    /// <summary>Looks a character up. Glyph 0 means that the face doesn't have it.</summary>
    public ushort Find(int codepoint, out float advance)
    {
        if (!glyphs.TryGetValue(codepoint, out var found))
        {
            Span<ushort> glyph = [measure.GetGlyph(codepoint)];
            Span<float> width = stackalloc float[1];
            measure.GetGlyphWidths(glyph, width, []);
            found = (glyph[0], width[0] / MeasureSize);
            glyphs[codepoint] = found;
        }

        advance = found.Advance;
        return found.Glyph;
    }

    /// <summary>How much closer, or further apart, two neighbours stand than their widths say.</summary>
    public float GetKerning(ushort left, ushort right)
    {
        if (!hasKerning) return 0;
        int pair = (left << 16) | right;
        if (kernings.TryGetValue(pair, out float kerning)) return kerning;
        Span<int> adjustment = stackalloc int[1];
        kerning = Typeface.GetKerningPairAdjustments([left, right], adjustment) ? (float)adjustment[0] / Typeface.UnitsPerEm : 0;
        return kernings[pair] = kerning;
    }
}
