namespace Engine.UI.Events;

/// <summary>The input of a pointer in one frame.</summary>
/// <param name="HasLeft">Whether the pointer leaves all elements, for example because its finger was lifted.</param>
/// <param name="Cancelled">Whether a press or drag ends without a click or drop. The pointer then leaves all elements, too.</param>
internal readonly record struct PointerState(
    Vector2 Position, bool Pressed = false, bool Released = false, Vector2 Scroll = default, bool HasLeft = false, bool Cancelled = false);
