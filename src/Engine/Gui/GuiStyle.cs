using Engine.UI;
using Engine.UI.Fonts;

namespace Engine.Gui;

/// <summary>The appearance of a control of the developer interface.</summary>
public sealed class GuiStyle
{
    /// <summary>Creates a copy of a style; for null, a style with default values.</summary>
    public GuiStyle(GuiStyle? source = null)
    {
        if (source is null) return;
        (FontSize, TextColor, Alignment, Wrap) = (source.FontSize, source.TextColor, source.Alignment, source.Wrap);
        (Background, Line, Radius, Padding, MinHeight) = (source.Background, source.Line, source.Radius, source.Padding, source.MinHeight);
    }

    public int FontSize { get; set; } = 13;

    public Color TextColor { get; set; } = GuiStyles.Text;

    public Alignment Alignment { get; set; } = Alignment.MiddleLeft;

    public bool Wrap { get; set; }

    public Color Background { get; set; } = Color.Clear;

    public Color Line { get; set; } = Color.Clear;

    public float Radius { get; set; } = 3;

    /// <summary>The distance between edge and text: horizontal and vertical.</summary>
    public Vector2 Padding { get; set; }

    public float MinHeight { get; set; }

    /// <summary>The horizontal alignment of the text. The control decides the vertical one.</summary>
    private Alignment Across => (Alignment)((int)Alignment % 3);

    internal TextSettings For(string text, float width) => new(GuiStyles.Font, FontSize, (Color32)TextColor, new Vector2(width, 0))
    {
        Wrap = Wrap,
        Alignment = Across,
        Rich = text.Contains('<'),
    };
}
