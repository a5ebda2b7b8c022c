namespace Engine.UI.Fonts;

/// <summary>What tells one glyph picture from another. Lengths are in pixels.</summary>
/// <param name="Size">The font size.</param>
/// <param name="Fake">What is added to the face: thickness, slant.</param>
/// <param name="Shift">Quarters of a pixel that the glyph is drawn to the right, so that letters keep their distances.</param>
/// <param name="Outline">Sixteenths of a pixel by which the glyph is fattened all round; 0 for the glyph itself.</param>
internal readonly record struct GlyphKey(FontFace Face, ushort Glyph, float Size, FontStyle Fake, byte Shift, short Outline);

/// <summary>A glyph's picture: where it lies around the pen in pixels, y upwards, and in the glyph texture.</summary>
internal readonly record struct GlyphImage(float Left, float Top, float Width, float Height, float U, float V, float UWidth, float VHeight);
