namespace Engine.UI.Fonts;

/// <summary>How a text is to be written.</summary>
/// <param name="Extents">The room it has. 0 across means that lines end only where the text says so.</param>
public readonly record struct TextSettings(Font Font, float Size, Color32 Color, Vector2 Extents = default)
{
    public FontStyle Style { get; init; }

    /// <summary>Reads the tags b, i, size, color and quad, instead of showing them.</summary>
    public bool Rich { get; init; } = true;

    public Alignment Alignment { get; init; }

    /// <summary>Lines that would be too long go on in the next one.</summary>
    public bool Wrap { get; init; } = true;

    /// <summary>Leaves out the lines for which there is no height.</summary>
    public bool Truncate { get; init; }

    /// <summary>Distance of the lines, in parts of what the font wants.</summary>
    public float LineSpacing { get; init; } = 1;

    /// <summary>Added between letters, in parts of the font size.</summary>
    public float LetterSpacing { get; init; }
}
