namespace Engine.UI.Events;

/// <summary>The input of a pointer in one frame.</summary>
/// <param name="HasLeft">Whether the pointer leaves all elements: a finger was lifted, or the right or middle mouse button released.</param>
/// <param name="Cancelled">Whether a press or drag ends without a click or drop, and the pointer leaves all elements.</param>
internal readonly record struct PointerState(
    Vector2 Position, bool Pressed = false, bool Released = false, Vector2 Scroll = default, bool HasLeft = false, bool Cancelled = false);
