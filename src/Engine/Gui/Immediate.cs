using Engine.Input;

namespace Engine.Gui;

/// <summary>
/// The immediate-mode interface of the developer tools: <see cref="Behaviour.OnGui"/> draws all controls in every frame, and their
/// input is returned by the same calls.
/// </summary>
/// <remarks>
/// Positions count from the top left of the screen, in units that <see cref="Matrix"/> scales. With a width or height of 0, most controls
/// choose their own size; <see cref="Fill"/> stretches them over the remaining space.
/// </remarks>
public static partial class Immediate
{
    public const float Fill = -1;

    private static string nextName = "";

    /// <summary>
    /// The scale (equal on both axes) and offset of everything that a component draws. Set it before the first control. It is reset before each
    /// <see cref="Behaviour.OnGui"/>.
    /// </summary>
    public static Matrix4x4 Matrix
    {
        get => GuiPass.Matrix;
        set => GuiPass.Matrix = value;
    }

    /// <summary>A colour multiplied with the controls drawn next.</summary>
    public static Color Tint { get; set; } = Color.White;

    /// <summary>A colour multiplied with the backgrounds of labels, buttons and boxes drawn next.</summary>
    public static Color BackgroundTint { get; set; } = Color.White;

    /// <summary>Whether the following controls react to input.</summary>
    public static bool Enabled { get; set; } = true;

    // ---- Windows ---------------------------------------------------------------------------------------------

    /// <summary>Draws a window. Its id only has to be unique within the component.</summary>
    /// <param name="content">Draws the controls of the window; receives its id.</param>
    /// <returns>The current rectangle. Pass it in the next frame, so that the window stays where it was dragged.</returns>
    public static Rect Window(int id, Rect rect, Action<int> content, string title = "") => GuiPass.ShowWindow(id, rect, title, content);

    /// <summary>Makes a part of the current window a handle for dragging it. Controls that are drawn later take precedence.</summary>
    /// <param name="part">Counts from the top left of the window.</param>
    public static void DragWindow(Rect part)
    {
        if (GuiPass.Current is not { } window) return;
        int control = ++window.LastControlId;
        var area = part with { X = window.Place.X + part.X, Y = window.Place.Y + part.Y };
        // Controls drawn later in this frame take precedence, so only the free area starts a drag.
        if (Mouse.WasPressed(MouseButton.Left) && IsUnderMouse(window, area)) GuiInput.Hold(window, control);
        else if (GuiInput.IsHeld(window, control)) window.Dragged += new Vector2(Mouse.Delta.X, -Mouse.Delta.Y) / window.Matrix.M11;
    }

    // ---- The keyboard ----------------------------------------------------------------------------------------

    /// <summary>Sets the name of the next text field, for <see cref="Focus"/> and <see cref="FocusedName"/>.</summary>
    public static void SetNextName(string name) => nextName = name;

    /// <summary>The name of the focused text field, or an empty text.</summary>
    public static string FocusedName => GuiInput.FocusedName;

    /// <summary>Focuses the text field with a name; an empty name removes the focus.</summary>
    public static void Focus(string name) => GuiInput.Focus(name);

    /// <summary>Whether a key was released since the last frame.</summary>
    public static bool WasReleased(Key key) => Keyboard.WasReleased(key);

    // ---- Groups ----------------------------------------------------------------------------------------------

    /// <summary>Places the following controls side by side, until the scope is disposed.</summary>
    /// <param name="height">0 fits the content. Inside a row of fixed height, that height applies instead.</param>
    public static GuiScope Row(float width = Fill, float height = 0) => Enter(isRow: true, width, height, null);

    public static GuiScope Column(float width = Fill, float height = 0) => Enter(isRow: false, width, height, null);

    /// <summary>Places the following controls in a column with a background, by default <see cref="GuiStyles.Box"/>.</summary>
    /// <param name="height">0 fits the content. Inside a row of fixed height, that height applies instead.</param>
    public static GuiScope Box(float width = Fill, float height = 0, GuiStyle? style = null) => Enter(isRow: false, width, height, style ?? GuiStyles.Box);

    /// <summary>
    /// Places the following controls in a column at a fixed position on the screen. With a height of 0, it is as high as its content.
    /// </summary>
    public static GuiScope Area(Rect rect, GuiStyle? style = null)
    {
        var window = GuiPass.Target;
        var scope = Enter(window, false, rect, style, hasHeight: rect.Height != 0);
        window.Group.IsFloating = true;
        return scope;
    }

    /// <summary>A scroll view: a column that may be longer than its visible area.</summary>
    /// <param name="position">The scroll position, stored by the caller.</param>
    public static GuiScope Scroll(ref Vector2 position, float width = Fill, float height = Fill, bool alwaysShowBar = false)
    {
        var window = GuiPass.Target;
        var view = window.Group.Next(new Vector2(width, height));
        return ScrollArea(window, view, ref position, alwaysShowBar);
    }

    /// <summary>A virtualized list with rows of equal height. Enumerates only the visible rows: their indices and rectangles.</summary>
    /// <param name="position">The scroll position, stored by the caller.</param>
    public static GuiRows Rows(ref Vector2 position, int count, float rowHeight = 20, float height = Fill)
    {
        var scope = Scroll(ref position, height: height);
        var group = GuiPass.Target.Group;
        return new GuiRows(GuiPass.Target, scope, group.Next(new Vector2(Fill, count * rowHeight)), group.Outer, count);
    }

    public static void Space(float length) => GuiPass.Target.Group.Next(GuiPass.Target.Group.IsRow ? new Vector2(length, 0) : new Vector2(0, length));

    /// <summary>Inserts a stretching space, which pushes the following controls to the other end.</summary>
    public static void FlexibleSpace() => GuiPass.Target.Group.Next(GuiPass.Target.Group.IsRow ? new Vector2(Fill, 0) : new Vector2(0, Fill));

    /// <summary>Reserves the space for a text and returns its rectangle, for controls that are drawn there later.</summary>
    public static Rect Reserve(string text, GuiStyle? style = null, float width = 0, float height = 0) => Place(text, style ?? GuiStyles.Label, width, height);

    /// <summary>Returns the size of a text without line wrapping, with the padding of the style.</summary>
    public static Vector2 Measure(string text, GuiStyle? style = null)
    {
        style ??= GuiStyles.Label;
        return TextSizes.Measure(text, style, 0) + (style.Padding * 2);
    }

    // ----------------------------------------------------------------------------------------------------------

    /// <summary>
    /// Resets tints, <see cref="Enabled"/> and the name of the next text field. Called before each <see cref="Behaviour.OnGui"/> and after each
    /// window.
    /// </summary>
    internal static void Reset()
    {
        (Tint, BackgroundTint, Enabled, nextName) = (Color.White, Color.White, true, "");
    }

    internal static void EndGroup(GuiWindow window)
    {
        var group = window.Open.Pop();
        group.End();
        float length = group.IsRow ? group.Breadth : group.Length;
        if (group.IsScroll) EndScroll(window, group, length);
        if (window.Open.Count == 0) return;

        var padding = group.Style?.Padding ?? Vector2.Zero;
        var outer = group.Outer;
        if (!group.HasHeight)
        {
            outer.Height = length + (padding.Y * 2);
            if (!group.IsFloating) window.Group.Grow(outer.Height);
        }

        if (group.Style is { } style) window.Painter.MoveBox(group.BoxMark, outer, group.Background, style.Line, style.Radius);
    }

    private static GuiScope Enter(bool isRow, float width, float height, GuiStyle? style)
    {
        var window = GuiPass.Target;
        var parent = window.Group;
        return Enter(window, isRow, parent.Next(new Vector2(width, height)), style, hasHeight: height != 0 || (parent.IsRow && parent.HasHeight));
    }

    private static GuiScope Enter(GuiWindow window, bool isRow, Rect outer, GuiStyle? style, bool hasHeight)
    {
        var padding = style?.Padding ?? Vector2.Zero;
        var background = (style?.Background ?? Color.Clear) * BackgroundTint;
        int mark = style is null ? 0 : window.Painter.Box(outer, background, style.Line, style.Radius);
        var inner = new Rect(outer.X + padding.X, outer.Y + padding.Y, outer.Width - (padding.X * 2), MathF.Max(0, outer.Height - (padding.Y * 2)));
        var group = window.Enter(isRow, inner, hasHeight);
        (group.Style, group.Background, group.BoxMark, group.Outer) = (style, background, mark, hasHeight ? outer : outer with { Height = 0 });
        return new GuiScope(window);
    }

    private static bool IsUnderMouse(GuiWindow window, Rect area) =>
        Enabled && GuiPass.IsReachable(window) && area.Contains(GuiInput.GetMouse(window)) && window.Painter.Shows(Mouse.Position);
}
