namespace Engine.UI.Events;

/// <summary>What a pointer did since the last frame.</summary>
/// <param name="Left">It is gone: the finger was lifted, or the window lost the player's attention.</param>
/// <param name="Cancelled">What it had begun doesn't count: nothing is clicked.</param>
internal readonly record struct PointerState(
    Vector2 Position, bool Pressed = false, bool Released = false, Vector2 Scroll = default, bool Left = false, bool Cancelled = false);
