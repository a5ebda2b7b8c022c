namespace Engine.UI.Fonts;

/// <summary>Upright or slanted, regular or bold.</summary>
[Exposed, Flags]
public enum FontStyle
{
    Normal = 0,
    Bold = 1,
    Italic = 2,
    BoldAndItalic = 3,
}
