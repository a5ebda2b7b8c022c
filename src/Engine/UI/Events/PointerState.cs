namespace Engine.UI.Events;

/// <summary>The input of a pointer in one frame.</summary>
/// <param name="HasLeft">Whether the pointer is over no element: its finger was lifted, or its right or middle mouse button isn't held.</param>
/// <param name="Cancelled">Whether the press or drag is aborted: it ends without a click or drop, and the pointer leaves all elements.</param>
internal readonly record struct PointerState(
    Vector2 Position, bool Pressed = false, bool Released = false, Vector2 Scroll = default, bool HasLeft = false, bool Cancelled = false);
