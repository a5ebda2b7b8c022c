namespace Engine.UI.Fonts;

/// <summary>Aligns the images of glyphs to whole pixels, so that they are sharp.</summary>
internal static class GlyphPlacer
{
    /// <summary>The minimum size in pixels at which the subpixel offset of a glyph isn't visible.</summary>
    private const float LargeSize = 36;

    /// <summary>Returns the atlas key of a glyph and the pixel to draw it at.</summary>
    /// <param name="pen">The pen position in pixels.</param>
    /// <param name="scale">Pixels per unit of the interface.</param>
    public static (GlyphKey Key, Vector2 Pixel) Place(in TextCell cell, Vector2 pen, float scale)
    {
        float size = cell.Size * scale;
        // Chinese characters are aligned to whole pixels; small letters keep their distances exact to a quarter of a pixel.
        int quarters = size < LargeSize && cell.Codepoint < 0x2E80 ? (int)MathF.Round(pen.X * 4) : (int)MathF.Round(pen.X) * 4;
        var key = new GlyphKey(cell.Face, cell.Glyph, size, cell.SyntheticStyle, (byte)(quarters & 3), 0);
        return (key, new Vector2(quarters >> 2, MathF.Round(pen.Y)));
    }

    public static void Add(UIMesh mesh, in GlyphKey key, Vector2 pixel, float scale, Color32 color)
    {
        var image = GlyphAtlas.Shared.Get(key);
        float unit = 1 / scale;
        var place = new Rect((pixel.X + image.Left) * unit, (pixel.Y + image.Top - image.Height) * unit, image.Width * unit, image.Height * unit);
        mesh.AddQuad(place, new Rect(image.U, image.V, image.UWidth, image.VHeight), color);
    }
}
