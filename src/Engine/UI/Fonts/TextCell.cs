namespace Engine.UI.Fonts;

/// <summary>What a cell of a laid-out text shows.</summary>
internal enum CellKind : byte
{
    Glyph,
    Space,
    LineBreak,

    /// <summary>Room for a picture that somebody else puts there.</summary>
    Picture,
}

/// <summary>One character of a text as it was laid out. Tags have none.</summary>
internal struct TextCell
{
    /// <summary>Where the character begins in the text.</summary>
    public int Index;
    public CellKind Kind;
    public FontStyle Fake;
    public ushort Glyph;
    public int Codepoint;
    public FontFace Face;
    public float Size;
    public float Width;
    public Color32 Color;

    /// <summary>The pen, from the upper left corner of the text's room; y grows upwards.</summary>
    public Vector2 Position;
}

/// <summary>One line of a laid-out text.</summary>
/// <param name="Width">Without the spaces at its end.</param>
/// <param name="Top">From the top of the first line, downwards.</param>
internal record struct TextLine(int First, int End, float Width, float Top, float Height, float Ascent, float X);
