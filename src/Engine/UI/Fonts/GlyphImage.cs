namespace Engine.UI.Fonts;

/// <summary>The key of a rendered glyph in the atlas.</summary>
/// <param name="Size">The font size in pixels.</param>
/// <param name="SyntheticStyle">Bold or italic, if rendered artificially because the font face lacks it.</param>
/// <param name="Shift">The subpixel offset to the right, in quarters of a pixel.</param>
/// <param name="Outline">The width of the outline in sixteenths of a pixel; 0 for the glyph itself.</param>
internal readonly record struct GlyphKey(FontFace Face, ushort Glyph, float Size, FontStyle SyntheticStyle, byte Shift, short Outline);

/// <summary>A rendered glyph: its rectangle in pixels relative to the pen, with y upwards, and its rectangle in the texture.</summary>
internal readonly record struct GlyphImage(float Left, float Top, float Width, float Height, float U, float V, float UWidth, float VHeight);
