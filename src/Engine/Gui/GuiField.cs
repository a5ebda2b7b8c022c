/*
 * Draws a text field anew in each frame and returns its text, which the caller must keep and pass
 * in again. Focus is settled first; then the focused field passes the keys to the one shared
 * editor, lays out the result, and places caret and selection by that layout. Other fields only
 * show the text they are given.
 */
using Engine.Input;
using Engine.UI.Fonts;

namespace Engine.Gui;

/// <summary>Draws text fields and applies their input. Caret and selection of the focused one are in <see cref="GuiInput.Editor"/>.</summary>
internal static class GuiField
{
    public static string Draw(GuiWindow window, int control, string name, Rect rect, string text, bool isMultiLine, bool isHeld)
    {
        bool isPressed = isHeld && Mouse.WasPressed(MouseButton.Left);
        // A disabled field gives up the focus and cannot take it; a name wanted through GuiInput
        // stays pending until an enabled field with it is drawn.
        if (!Immediate.Enabled && GuiInput.IsFocused(window, control)) GuiInput.Unfocus();
        else if (Immediate.Enabled && (isPressed || GuiInput.IsWanted(name))) GuiInput.Focus(window, control, name, text);
        bool isFocused = GuiInput.IsFocused(window, control);
        if (isFocused)
        {
            text = Write(text, isMultiLine);
            TextEntry.Begin(GuiInput.ToScreen(window, rect));
        }

        var style = GuiStyles.Field;
        window.Painter.Box(rect, style.Background * Immediate.Tint, (isFocused ? GuiStyles.Accent : style.Line) * Immediate.Tint, style.Radius);
        window.Painter.PushClip(rect);
        // Text still being composed is only shown, not returned. The replacement below swaps one
        // character for one, so editor indices stay valid in the layout.
        string shown = isFocused ? text.Insert(GuiInput.Editor.Caret, TextEntry.Composition) : text;
        // The entered text is shown literally: tags are not interpreted.
        var layout = TextSizes.Get(shown.Replace('<', '‹'), style, 0);
        var corner = rect.Min + style.Padding;
        if (isFocused)
        {
            // The press sets the caret; holding on in later frames extends the selection.
            if (isHeld) MoveCaret(window, layout, corner, select: !isPressed);
            // Shifts long text left until the caret meets the right padding: with 188 units of
            // room and the caret at 230, by 42.
            corner.X -= MathF.Max(0, CaretX(layout) - (rect.Width - (style.Padding.X * 2)));
            DrawCaret(window, layout, corner);
        }

        window.Painter.Text(layout, corner, Immediate.Tint);
        window.Painter.PopClip();
        return text;
    }

    private static string Write(string text, bool isMultiLine)
    {
        var editor = GuiInput.Editor;
        // Text changed by the caller since the last frame replaces the editor's before keys apply.
        if (editor.Text != text) editor.Text = text;
        editor.IsMultiLine = isMultiLine;
        foreach (var stroke in Keyboard.Strokes)
        {
            // Return without Shift is left to the code that draws the field.
            if (stroke.Key != Key.Return || (stroke.Modifiers & KeyModifiers.Shift) != 0) editor.Process(stroke);
        }

        return editor.Text;
    }

    private static void MoveCaret(GuiWindow window, TextLayout layout, Vector2 corner, bool select)
    {
        // The offset counts downwards but the layout upwards, so 10 below the corner becomes -10.
        var way = GuiInput.GetMouse(window) - corner;
        GuiInput.Editor.MoveTo(layout.FindIndex(way with { Y = -way.Y }, out _), select);
    }

    /// <summary>
    /// The caret stands behind the composition: caret 5 with 2 composed characters gives index 7.
    /// </summary>
    private static float CaretX(TextLayout layout) => layout.GetCaretX(GuiInput.Editor.Caret + TextEntry.Composition.Length);

    private static void DrawCaret(GuiWindow window, TextLayout layout, Vector2 corner)
    {
        var editor = GuiInput.Editor;
        var line = layout.Lines[layout.FindLine(editor.Caret)];
        if (editor.HasSelection && layout.Lines.Length == 1)
        {
            float start = layout.GetCaretX(editor.SelectionStart), end = layout.GetEndX(editor.SelectionEnd);
            window.Painter.Box(new Rect(corner.X + start, corner.Y, end - start, line.Height), GuiStyles.Accent.WithAlpha(0.35f), Color.Clear, 0);
        }

        window.Painter.Box(new Rect(corner.X + CaretX(layout), corner.Y + line.Top, 1, line.Height), GuiStyles.Text, Color.Clear, 0);
    }
}
