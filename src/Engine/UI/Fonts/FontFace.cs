using SkiaSharp;

namespace Engine.UI.Fonts;

/// <summary>One typeface of a font, with the metrics that the text layout needs. All lengths are fractions of the font size.</summary>
internal sealed class FontFace
{
    /// <summary>The size at which glyphs are measured: large enough that their widths aren't rounded.</summary>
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
        // The font's leading is split equally between top and bottom of each line.
        Ascent = (-metrics.Ascent + (metrics.Leading / 2)) / MeasureSize;
        Descent = (metrics.Descent + (metrics.Leading / 2)) / MeasureSize;
        hasKerning = HasTable("kern");
        HasColors = HasTable("CBDT") || HasTable("COLR") || HasTable("sbix") || HasTable("SVG ");
    }

    public int Id { get; } = Interlocked.Increment(ref lastId);

    public SKTypeface Typeface { get; }

    /// <summary>The size of the font file in bytes.</summary>
    public long FileLength
    {
        get
        {
            using var file = Typeface.OpenStream();
            return file.Length;
        }
    }

    /// <summary>Whether glyphs may be coloured images, as those of emoji fonts are.</summary>
    public bool HasColors { get; }

    public float Ascent { get; }

    public float Descent { get; }

    /// <summary>Returns the glyph of a character; 0 when the typeface lacks it.</summary>
    /// <param name="advance">The advance width as a fraction of the font size.</param>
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

    private bool HasTable(string tag) => Typeface.GetTableSize((uint)((tag[0] << 24) | (tag[1] << 16) | (tag[2] << 8) | tag[3])) > 0;

    /// <summary>Returns the kerning: the correction of the distance between two adjacent glyphs, as a fraction of the font size.</summary>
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
