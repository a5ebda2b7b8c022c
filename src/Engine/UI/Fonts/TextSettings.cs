namespace Engine.UI.Fonts;

/// <summary>The settings of a text layout.</summary>
/// <param name="Extents">The available size. With a width of 0, lines end only at line breaks in the text.</param>
public readonly record struct TextSettings(Font Font, float Size, Color32 Color, Vector2 Extents = default)
{
    public FontStyle Style { get; init; }

    /// <summary>Whether the tags b, i, size, color and quad are parsed. Otherwise they are shown.</summary>
    public bool Rich { get; init; } = true;

    public Alignment Alignment { get; init; }

    /// <summary>Word wrap: whether lines that are too long are broken.</summary>
    public bool Wrap { get; init; } = true;

    /// <summary>Whether lines beyond the available height are left out, except for the first.</summary>
    public bool Truncate { get; init; }

    /// <summary>The line spacing, as a factor on that of the font.</summary>
    public float LineSpacing { get; init; } = 1;

    /// <summary>Additional space between letters, as a fraction of the font size.</summary>
    public float LetterSpacing { get; init; }
}
