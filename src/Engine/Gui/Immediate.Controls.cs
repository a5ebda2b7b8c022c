/*
 * Draws the text, button, value and scroll controls of the immediate interface and reports their
 * input from the same call. The overloads without a Rect take space from the open layout group,
 * mostly through Place, and pass it to the overloads with a Rect. There, Press handles the mouse
 * and Paint draws background and text. Press and ScrollArea number their controls by raising
 * LastControlId, and holding and focus refer to these numbers. Controls therefore have to be drawn
 * in the same order from frame to frame while one of them is held or focused.
 */
using System.Globalization;
using Engine.Input;
using Engine.UI;

namespace Engine.Gui;

public static partial class Immediate
{
    // ---- Texts -----------------------------------------------------------------------------------------------

    /// <summary>Draws a text with rich text tags.</summary>
    /// <param name="width">0 fits the text in a row, and fills a column.</param>
    /// <param name="height">0 fits the text.</param>
    public static void Label(string text, float width = 0, float height = 0, GuiStyle? style = null)
    {
        style ??= GuiStyles.Label;
        Label(Place(text, style, width, height), text, style);
    }

    public static void Label(Rect rect, string text, GuiStyle? style = null)
    {
        style ??= GuiStyles.Label;
        Paint(GuiPass.Target, rect, text, style, style.Background, style.Line);
    }

    // ---- Buttons ---------------------------------------------------------------------------------------------

    /// <summary>Draws a button. Returns true in the frame in which it is clicked.</summary>
    /// <param name="width">0 fills the available width. In a row, a button with the style <see cref="GuiStyles.Label"/> fits its text.</param>
    /// <param name="height">0 fits the text.</param>
    public static bool Button(string text, float width = 0, float height = 0, GuiStyle? style = null)
    {
        style ??= GuiStyles.Button;
        // The width is replaced before Place sees it, because Place would fit a width of 0 to the
        // text in a row.
        return Button(Place(text, style, width == 0 && style != GuiStyles.Label ? Fill : width, height), text, style);
    }

    public static bool Button(Rect rect, string text, GuiStyle? style = null)
    {
        var window = GuiPass.Target;
        style ??= GuiStyles.Button;
        // Press comes before Paint because the shade depends on its results. It also runs for a
        // button outside the visible area, so the numbers of later controls don't change with
        // scrolling.
        bool clicked = Press(window, rect, out bool isOver, out bool isHeld);
        Paint(window, rect, text, style, Light(style.Background, isOver, isHeld), style.Line);
        return clicked;
    }

    /// <summary>Draws a check box and returns its new state.</summary>
    /// <param name="style">With any other than the default style, it is drawn as a button that stays pressed.</param>
    public static bool Toggle(bool isOn, string text, float width = 0, float height = 0, GuiStyle? style = null)
    {
        style ??= GuiStyles.Toggle;
        return Toggle(Place(text, style, width, height), isOn, text, style);
    }

    public static bool Toggle(Rect rect, bool isOn, string text, GuiStyle? style = null)
    {
        var window = GuiPass.Target;
        style ??= GuiStyles.Toggle;
        // The state flips before anything is painted, so a click shows in the same frame.
        if (Press(window, rect, out bool isOver, out bool isHeld)) isOn = !isOn;
        if (style != GuiStyles.Toggle)
        {
            // While the toggle is on, the accent colours replace the hover and held shades.
            Paint(window, rect, text, style, isOn ? GuiStyles.Accent.WithAlpha(0.35f) : Light(style.Background, isOver, isHeld), isOn ? GuiStyles.Accent : style.Line);
            return isOn;
        }

        var square = new Rect(rect.X + 2, rect.Y + ((rect.Height - 14) / 2), 14, 14);
        window.Painter.Box(square, Light(GuiStyles.Sunken, isOver, isHeld) * Tint, GuiStyles.Edge * Tint, 3);
        if (isOn) window.Painter.Box(new Rect(square.X + 3, square.Y + 3, 8, 8), GuiStyles.Accent * Tint, Color.Clear, 2);
        // With a clear fill and line, Paint skips the box and adds only the text over the whole
        // rectangle, so the mark drawn above stays visible.
        Paint(window, rect, text, style, Color.Clear, Color.Clear);
        return isOn;
    }

    /// <summary>Draws a row of buttons of which one is selected, and returns the index of the selected one.</summary>
    public static int Toolbar(int selected, IReadOnlyList<string> texts, float width = Fill, float height = 0) =>
        SelectionGrid(selected, texts, Math.Max(1, texts.Count), width, height);

    /// <summary>Draws rows of buttons of which one is selected, and returns the index of the selected one.</summary>
    public static int SelectionGrid(int selected, IReadOnlyList<string> texts, int columns, float width = Fill, float rowHeight = 0)
    {
        if (rowHeight == 0) rowHeight = GuiStyles.Button.MinHeight;
        // Rounds up, so that a partly filled last row counts: 7 texts in 3 columns give (7 + 2) /
        // 3 = 3 rows. The number of columns must be at least 1.
        int rows = (texts.Count + columns - 1) / columns;
        // Rows are 2 units apart, with no gap after the last: 3 rows of 20 need 3 * 22 - 2 = 64.
        var rect = GuiPass.Target.Group.Next(new Vector2(width, (rows * (rowHeight + 2)) - 2));
        return SelectionGrid(rect, selected, texts, columns);
    }

    public static int SelectionGrid(Rect rect, int selected, IReadOnlyList<string> texts, int columns)
    {
        int rows = (texts.Count + columns - 1) / columns;
        // A cell includes the gap that follows it. A width of 100 with 3 columns gives cells of 34
        // and buttons of 32, the last of which ends at exactly 100.
        var cell = new Vector2((rect.Width + 2) / columns, (rect.Height + 2) / Math.Max(1, rows));
        int chosen = selected;
        for (int i = 0; i < texts.Count; i++)
        {
            var at = new Rect(rect.X + (i % columns * cell.X), rect.Y + (i / columns * cell.Y), cell.X - 2, cell.Y - 2);
            // Toggle returns true for a clicked button, but also for the selected one when it is
            // left alone, hence the second condition. A click on the selected button returns false
            // and is ignored, so the selection can't be cleared.
            if (Toggle(at, i == selected, texts[i], GuiStyles.Button) && i != selected) chosen = i;
        }

        return chosen;
    }

    // ---- Values ----------------------------------------------------------------------------------------------

    public static float Slider(float value, float min, float max, float width = Fill) =>
        Slider(GuiPass.Target.Group.Next(new Vector2(width, 22)), value, min, max);

    public static float Slider(Rect rect, float value, float min, float max)
    {
        const float knob = 12;
        var window = GuiPass.Target;
        Press(window, rect, out bool isOver, out bool isHeld);
        // The distance that the left edge of the knob can travel. The minimum of 1 prevents a
        // division by zero in a rectangle no wider than the knob.
        float room = MathF.Max(1, rect.Width - knob);
        // Centres the knob under the mouse. With a width of 112, room is 100, and a mouse 56 from
        // the left gives (56 - 6) / 100 = 0.5. Only holding counts, so the value keeps following a
        // mouse that has left the slider.
        if (isHeld) value = min + ((max - min) * Math.Clamp((GuiInput.GetMouse(window).X - rect.X - (knob / 2)) / room, 0, 1));

        float fraction = Mathx.InverseLerp(min, max, value), middle = rect.Y + (rect.Height / 2);
        window.Painter.Box(new Rect(rect.X, middle - 2, rect.Width, 4), GuiStyles.Sunken * Tint, GuiStyles.Edge * Tint, 2);
        // The filled part ends at the centre of the knob, which is drawn over it next.
        window.Painter.Box(new Rect(rect.X, middle - 2, (room * fraction) + (knob / 2), 4), GuiStyles.Accent.WithAlpha(0.7f) * Tint, Color.Clear, 2);
        window.Painter.Box(new Rect(rect.X + (room * fraction), middle - 7, knob, 14), Light(GuiStyles.Accent, isOver, isHeld) * Tint, Color.Clear, 3);
        return value;
    }

    /// <summary>Draws a text field and returns its current text.</summary>
    /// <param name="height">0 for the standard height.</param>
    public static string TextField(string text, float width = Fill, float height = 0) =>
        TextField(GuiPass.Target.Group.Next(new Vector2(width, MathF.Max(height, GuiStyles.Field.MinHeight))), text);

    public static string TextField(Rect rect, string text, bool isMultiLine = false)
    {
        var window = GuiPass.Target;
        string name = nextName;
        // The name is used up here, so it applies to one field only.
        nextName = "";
        Press(window, rect, out _, out bool isHeld);
        // Press has just raised LastControlId, so it is now the number of this field.
        return GuiField.Draw(window, window.LastControlId, name, rect, text, isMultiLine, isHeld);
    }

    /// <summary>Draws a field for an integer and returns the entered number, or the given value while the text is invalid.</summary>
    public static int NumberField(int value, float width = Fill)
    {
        var window = GuiPass.Target;
        // Predicts the number that Press will assign within TextField, so no other control may be
        // numbered in between.
        bool isWritten = GuiInput.IsFocused(window, window.LastControlId + 1);
        // While the field is focused, the text in the editor is passed on instead of the value.
        // Otherwise an unfinished entry such as "-", which doesn't parse, would be overwritten by
        // the old number.
        string text = TextField(isWritten ? GuiInput.Editor.Text : value.ToString(CultureInfo.InvariantCulture), width);
        return int.TryParse(text, CultureInfo.InvariantCulture, out int typed) ? typed : value;
    }

    /// <summary>Draws a text field for several lines; Shift+Return starts a new line. Its height follows the text unless it is given.</summary>
    public static string TextArea(string text, float width = Fill, float height = 0)
    {
        var style = GuiStyles.Field;
        // The added space gives an empty last line something to measure, so the field grows as
        // soon as a new line is started. A width of 0 measures without wrapping, so only line
        // breaks add height.
        float needed = TextSizes.Measure(text.Length == 0 || text[^1] == '\n' ? text + " " : text, style, 0).Y + (style.Padding.Y * 2);
        return TextField(GuiPass.Target.Group.Next(new Vector2(width, height == 0 ? MathF.Max(needed, style.MinHeight) : height)), text, isMultiLine: true);
    }

    // ---- Shared parts ----------------------------------------------------------------------------------------

    internal static void DrawTitle(Rect rect, string title)
    {
        var style = GuiStyles.Label;
        var size = TextSizes.Measure(title, style, 0);
        // Paint adds the left padding again, so it is subtracted here: a title 60 wide in a
        // rectangle of 200 starts at 70.
        Label(new Rect(rect.X + ((rect.Width - size.X) / 2) - style.Padding.X, rect.Y, size.X + 8, rect.Height), title, style);
    }

    /// <summary>
    /// Turns sizes of 0 into real ones and takes the space from the current group. A missing width
    /// fits the text in a row, rounded up so that it doesn't fall short, and becomes Fill in a
    /// column.
    /// </summary>
    private static Rect Place(string text, GuiStyle style, float width, float height)
    {
        var group = GuiPass.Target.Group;
        if (width == 0) width = group.IsRow ? MathF.Ceiling(Measure(text, style).X) : Fill;
        if (height == 0)
        {
            // Fill is negative and can't serve as a wrapping width, so the width of the group's
            // content stands in for it. In a row, the height is measured without wrapping.
            float room = width > 0 ? width : group.ContentArea.Width;
            height = MathF.Max(style.MinHeight, TextSizes.Measure(text, style, style.Wrap && !group.IsRow ? room - (style.Padding.X * 2) : 0).Y + (style.Padding.Y * 2));
        }

        return group.Next(new Vector2(width, height));
    }

    private static void Paint(GuiWindow window, Rect rect, string text, GuiStyle style, Color fill, Color line)
    {
        if (!window.Painter.IsVisible(rect)) return;
        var tint = Enabled ? Tint : Tint.WithAlpha(Tint.A * 0.5f);
        // BackgroundTint affects the fill but not the line. A style with neither draws no box.
        if (fill.A > 0 || line.A > 0) window.Painter.Box(rect, fill * BackgroundTint * tint, line * tint, style.Radius);
        if (text.Length == 0) return;
        float room = rect.Width - (style.Padding.X * 2);
        // Wrapping and alignment need the real width. Other text uses 0, so that its cached layout
        // is shared between rectangles of different widths.
        var layout = TextSizes.Get(text, style, style.Wrap || style.Alignment != Alignment.MiddleLeft ? room : 0);
        // Text that fits is centred vertically, longer text starts at the top.
        float top = layout.Height < rect.Height ? (rect.Height - layout.Height) / 2 : style.Padding.Y;
        window.Painter.PushClip(rect);
        window.Painter.Text(layout, new Vector2(rect.X + style.Padding.X, rect.Y + top), tint);
        window.Painter.PopClip();
    }

    /// <summary>Adds a control and handles the mouse for it. Returns true when a click that began on it ends on it in this frame.</summary>
    private static bool Press(GuiWindow window, Rect rect, out bool isOver, out bool isHeld)
    {
        // The number is assigned before any condition, so a disabled or covered control still uses
        // one up.
        int control = ++window.LastControlId;
        isOver = IsUnderMouse(window, rect);
        if (isOver) GuiInput.TouchControl();
        if (isOver && Mouse.WasPressed(MouseButton.Left)) GuiInput.Hold(window, control);
        // Read after Hold, so a tap whose press and release arrive in the same frame still counts
        // as a click. The control stays held when the mouse leaves it, but a release outside isn't
        // a click.
        isHeld = Enabled && GuiInput.IsHeld(window, control);
        return isHeld && isOver && Mouse.WasReleased(MouseButton.Left);
    }

    /// <summary>
    /// Held takes precedence over hovered. The minimum alpha of 0.08 lets a style with a
    /// transparent background show a hover shade, since Paint would otherwise skip its box.
    /// </summary>
    private static Color Light(Color color, bool isOver, bool isHeld) =>
        isHeld ? Color.Lerp(color, Color.Black, 0.2f) : isOver ? Color.Lerp(color, Color.White, 0.1f) with { A = MathF.Max(color.A, 0.08f) } : color;

    // ---- Scrolling -------------------------------------------------------------------------------------------

    private static GuiScope ScrollArea(GuiWindow window, Rect view, ref Vector2 position, bool alwaysShowBar)
    {
        const float barWidth = 10;
        int control = ++window.LastControlId;
        // The width of the bar and a gap of 2 are set aside even when no bar is drawn, so the
        // content doesn't change its width when the bar appears.
        var inner = new Rect(view.X, view.Y - position.Y, view.Width - barWidth - 2, 0);
        var group = window.Enter(isRow: false, inner, hasHeight: true);
        (group.IsScroll, group.Outer) = (true, view);
        // The content isn't drawn yet, so its length comes from the last frame, where EndScroll
        // stored it. The minimum of 1 keeps the division for the bar size valid. Content of 500 in
        // a view of 200 hides 300.
        float length = MathF.Max(group.LastLength, 1), hidden = MathF.Max(0, length - view.Height);

        var bar = new Rect(view.XMax - barWidth, view.Y, barWidth, view.Height);
        if (IsUnderMouse(window, view)) position.Y -= Mouse.Wheel.Y * 60;
        if (IsUnderMouse(window, bar) && Mouse.WasPressed(MouseButton.Left)) GuiInput.Hold(window, control);
        // The height of the mouse within the view sets the position directly: 50 from the top of a
        // view of 200, with 300 hidden, gives 75.
        if (GuiInput.IsHeld(window, control)) position.Y = (GuiInput.GetMouse(window).Y - view.Y) / view.Height * hidden;
        // Clamping after all input also pulls the position back when the content has become
        // shorter.
        position.Y = Math.Clamp(position.Y, 0, hidden);
        // The group was opened at the old position, so it is moved before any control is placed in
        // it.
        group.MoveTo(view.Y - position.Y);

        if (hidden > 0 || alwaysShowBar)
        {
            // A view of 200 on content of 500 gives a bar of 80, and position 75 of 300 puts it at
            // 75 / 300 * (200 - 80) = 30. Long content stops shrinking the bar at 24.
            float size = MathF.Max(24, view.Height * MathF.Min(1, view.Height / length));
            float top = hidden == 0 ? 0 : position.Y / hidden * (view.Height - size);
            window.Painter.Box(new Rect(bar.X + 3, bar.Y + top, barWidth - 4, size), GuiStyles.Edge, Color.Clear, 3);
        }

        // Pushed after the bar is painted, so it affects only the content. It stays until
        // EndScroll removes it.
        window.Painter.PushClip(view);
        return new GuiScope(window);
    }

    /// <summary>
    /// Called by EndGroup for scroll groups. It hands the measured length to ScrollArea in the next
    /// frame, which works because the window reuses its groups in the order of opening.
    /// </summary>
    private static void EndScroll(GuiWindow window, GuiGroup group, float length)
    {
        group.LastLength = length;
        window.Painter.PopClip();
    }
}
