namespace Engine.UI.Fonts;

/// <summary>Puts glyphs on whole pixels, where they are sharp.</summary>
internal static class GlyphPlacer
{
    /// <summary>From this size on a fraction of a pixel between letters can't be seen.</summary>
    private const float LargeSize = 36;

    /// <summary>Finds the picture of a glyph and the pixel that it is drawn from.</summary>
    /// <param name="pen">In pixels.</param>
    /// <param name="scale">Pixels for each unit of the interface.</param>
    public static (GlyphKey Key, Vector2 Pixel) Place(in TextCell cell, Vector2 pen, float scale)
    {
        float size = cell.Size * scale;
        // Chinese characters stand in even squares, small letters keep quarters of a pixel between them.
        int quarters = size < LargeSize && cell.Codepoint < 0x2E80 ? (int)MathF.Round(pen.X * 4) : (int)MathF.Round(pen.X) * 4;
        var key = new GlyphKey(cell.Face, cell.Glyph, size, cell.Fake, (byte)(quarters & 3), 0);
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
