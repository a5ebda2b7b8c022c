using Engine.Graphics;
using Engine.Input;
using Engine.UI.Controls;

namespace Engine.Gui;

/// <summary>The mouse and keyboard focus of the developer interface: which control of which window has it.</summary>
internal static class GuiInput
{
    private static (GuiWindow? Window, int Control) held;
    private static (GuiWindow? Window, int Control, string Name) focused;
    private static string? wantedName;
    private static bool isTouching;

    /// <summary>
    /// The topmost window under the mouse. Only its controls react to the mouse; if it is null, only those outside all windows do.
    /// </summary>
    public static GuiWindow? Hovered { get; set; }

    /// <summary>Whether the mouse was over a clickable control in the last frame, in a window or not.</summary>
    public static bool IsOverControl { get; private set; }

    public static TextEditor Editor { get; } = new();

    public static string FocusedName => focused.Name ?? "";

    /// <summary>Returns the mouse position in the same coordinates as the rectangles of a window and its controls.</summary>
    public static Vector2 GetMouse(GuiWindow window)
    {
        var pixel = new Vector2(Mouse.Position.X, GraphicsDevice.ScreenHeight - Mouse.Position.Y);
        return (pixel - new Vector2(window.Matrix.M41, window.Matrix.M42)) / window.Matrix.M11;
    }

    /// <summary>Converts a rectangle of a window or its controls to pixels from the bottom left of the screen.</summary>
    public static Rect ToScreen(GuiWindow window, Rect rect)
    {
        float scale = window.Matrix.M11;
        float top = (rect.Y * scale) + window.Matrix.M42, height = rect.Height * scale;
        return new Rect((rect.X * scale) + window.Matrix.M41, GraphicsDevice.ScreenHeight - top - height, rect.Width * scale, height);
    }

    public static void TouchControl() => isTouching = true;

    public static bool IsHeld(GuiWindow window, int control) => held == (window, control);

    public static void Hold(GuiWindow window, int control) => held = (window, control);

    public static void EndFrame()
    {
        (IsOverControl, isTouching) = (isTouching, false);
        // A field loses the focus by a click elsewhere, and when its window is not drawn any more.
        bool isGone = focused.Window is { } window && window.LastFrame != Time.FrameCount;
        if (isGone || (Mouse.WasPressed(MouseButton.Left) && held != (focused.Window, focused.Control))) Unfocus();
        if (!Mouse.IsHeld(MouseButton.Left)) held = default;
    }

    // ---- Focused text field ----------------------------------------------------------------------------------

    public static bool IsFocused(GuiWindow window, int control) => focused.Window == window && focused.Control == control && window is not null;

    public static void Focus(GuiWindow window, int control, string name, string text)
    {
        focused = (window, control, name);
        wantedName = null;
        Editor.Text = text;
        Editor.MoveTo(text.Length, select: false);
    }

    public static void Unfocus()
    {
        if (focused.Window is null) return;
        focused = default;
        TextEntry.End();
    }

    /// <summary>Focuses the field with a name when it is next drawn; an empty name removes the focus.</summary>
    public static void Focus(string name)
    {
        if (name.Length == 0) Unfocus();
        else wantedName = name;
    }

    public static bool IsWanted(string name) => name.Length > 0 && name == wantedName;
}
