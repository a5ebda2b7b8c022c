namespace Engine.UI.Events;

/// <summary>The changes of a pointer since the last frame.</summary>
/// <param name="Left">Whether the pointer is gone: the finger was lifted, or the window lost the focus.</param>
/// <param name="Cancelled">Whether a press ends without a click.</param>
internal readonly record struct PointerState(
    Vector2 Position, bool Pressed = false, bool Released = false, Vector2 Scroll = default, bool Left = false, bool Cancelled = false);
