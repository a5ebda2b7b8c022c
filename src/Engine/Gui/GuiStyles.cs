using Engine.UI;
using Engine.UI.Fonts;

namespace Engine.Gui;

/// <summary>The theme of the developer interface: small and plain, to be distinguishable from the game.</summary>
public static class GuiStyles
{
    internal static readonly Color Text = new(0.86f, 0.89f, 0.92f);
    internal static readonly Color Accent = new(0.33f, 0.68f, 0.86f);
    internal static readonly Color Panel = new(0.09f, 0.105f, 0.125f, 0.97f);
    internal static readonly Color Edge = new(0.27f, 0.31f, 0.36f);
    internal static readonly Color Raised = new(0.185f, 0.21f, 0.245f);
    internal static readonly Color Sunken = new(0.055f, 0.065f, 0.08f);

    public static GuiStyle Label { get; } = new() { Wrap = true, Padding = new Vector2(2, 2) };

    public static GuiStyle Button { get; } = new()
    {
        Background = Raised,
        Line = Edge,
        Alignment = Alignment.MiddleCenter,
        Padding = new Vector2(8, 4),
        MinHeight = 24,
    };

    public static GuiStyle Toggle { get; } = new() { Padding = new Vector2(22, 3), MinHeight = 22 };

    public static GuiStyle Box { get; } = new() { Background = Sunken, Line = Edge.WithAlpha(0.7f), Padding = new Vector2(6, 6) };

    public static GuiStyle Field { get; } = new() { Background = Sunken, Line = Edge, Padding = new Vector2(6, 4), MinHeight = 24 };

    public static GuiStyle Window { get; } = new() { Background = Panel, Line = Edge, Radius = 6, Padding = new Vector2(8, 8) };

    /// <summary>A font with Chinese and Latin characters.</summary>
    internal static Font Font => field.OrNull() ?? (field = Font.FromSystem("WenQuanYi Micro Hei"));

    /// <summary>Returns the style "button", "toggle", "box", "textfield", "textarea" or "window"; that of labels for any other name.</summary>
    public static GuiStyle Get(string name) => name.ToLowerInvariant() switch
    {
        "button" => Button,
        "toggle" => Toggle,
        "box" => Box,
        "textfield" or "textarea" => Field,
        "window" => Window,
        _ => Label,
    };
}
