namespace Engine.UI.Fonts;

/// <summary>The style of a font: bold and italic.</summary>
[Exposed, Flags]
public enum FontStyle
{
    Normal = 0,
    Bold = 1,
    Italic = 2,
    BoldAndItalic = 3,
}
