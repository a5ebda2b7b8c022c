namespace Engine.UI.Fonts;

/// <summary>The key of a rendered glyph in the atlas. Lengths are in pixels.</summary>
/// <param name="Size">The font size.</param>
/// <param name="SyntheticStyle">The styles that are applied artificially: bold, italic.</param>
/// <param name="Shift">The subpixel offset to the right in quarters of a pixel, which keeps the distances between letters exact.</param>
/// <param name="Outline">The width of the outline in sixteenths of a pixel; 0 for the glyph itself.</param>
internal readonly record struct GlyphKey(FontFace Face, ushort Glyph, float Size, FontStyle SyntheticStyle, byte Shift, short Outline);

/// <summary>A rendered glyph: its rectangle relative to the pen, in pixels with y upwards, and its texture coordinates from the lower left.</summary>
internal readonly record struct GlyphImage(float Left, float Top, float Width, float Height, float U, float V, float UWidth, float VHeight);
