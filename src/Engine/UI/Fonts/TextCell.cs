namespace Engine.UI.Fonts;

/// <summary>The type of a cell in a text layout.</summary>
internal enum CellKind : byte
{
    Glyph,
    Space,
    LineBreak,

    /// <summary>Space for an inline image, which other code draws.</summary>
    Picture,
}

/// <summary>One character or inline image of a text layout. Formatting tags have no cell.</summary>
internal struct TextCell
{
    /// <summary>The index of the character, or of the inline image's tag, in the text.</summary>
    public int Index;
    public CellKind Kind;
    public FontStyle SyntheticStyle;
    public ushort Glyph;
    public int Codepoint;
    public FontFace Face;
    public float Size;
    public float Width;
    public Color32 Color;

    /// <summary>The pen position, relative to the upper left corner of the text's rectangle; y grows upwards.</summary>
    public Vector2 Position;
}

/// <summary>One line of a text layout: the cells from <paramref name="First"/> up to, but not including, <paramref name="End"/>.</summary>
/// <param name="Width">The width without trailing spaces.</param>
/// <param name="Top">The distance from the top of the text's rectangle.</param>
/// <param name="Ascent">The distance from the top of the line to its baseline.</param>
/// <param name="X">The distance from the left edge of the text's rectangle.</param>
internal record struct TextLine(int First, int End, float Width, float Top, float Height, float Ascent, float X);
