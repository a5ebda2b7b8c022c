using Engine.Gui;
using Engine.UI;

namespace KX.DevTools;

/// <summary>Styles and sizes that the panels of the developers' window share.</summary>
internal static class DebugStyles
{
    /// <summary>The width of the list of names on the left of a panel.</summary>
    public const float NamesWidth = 250;

    public const float ButtonHeight = 30;

    public static readonly Color Failed = new(1, 0.42f, 0.37f);
    public static readonly Color Doubtful = new(0.95f, 0.76f, 0.31f);
    public static readonly Color Good = new(0.6f, 0.85f, 0.55f);

    public static Color ColorOf(LogSeverity severity) => severity switch
    {
        LogSeverity.Info => Color.White,
        LogSeverity.Warning => Doubtful,
        _ => Failed,
    };

    /// <summary>The style of a text that doesn't wrap.</summary>
    public static GuiStyle Line { get; } = new(GuiStyles.Label) { Wrap = false };

    public static GuiStyle Number { get; } = new(Line) { Alignment = Alignment.MiddleRight };

    /// <summary>The style of the selected row's background.</summary>
    public static GuiStyle Selected { get; } = new() { Background = Color.White.WithAlpha(0.18f) };

    /// <summary>Draws a scrollable list of names. A click selects one. Returns the selected name; null for none.</summary>
    /// <param name="position">The scroll position, updated by the list.</param>
    public static string? DrawNames(ref Vector2 position, IReadOnlyList<string> names, string? selected)
    {
        using var box = Immediate.Box(height: Immediate.Fill);
        foreach (var (index, rect) in Immediate.Rows(ref position, names.Count, rowHeight: 22))
        {
            if (names[index] == selected) Immediate.Label(rect, "", Selected);
            if (Immediate.Button(rect, names[index], Line)) selected = names[index];
        }

        return selected;
    }
}
