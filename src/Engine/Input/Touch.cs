namespace Engine.Input;

/// <summary>One finger on the screen in this frame.</summary>
/// <param name="FingerId">The smallest number that was free when the finger came down; it keeps it until it leaves.</param>
/// <param name="Position">In pixels from the bottom left of the window.</param>
/// <param name="StartPosition">Where it came down.</param>
/// <param name="Delta">The way it went since the last frame.</param>
/// <param name="Phase">What it did since the last frame.</param>
/// <param name="Pressure">0 to 1; always 1 where the screen can't tell.</param>
public readonly record struct Touch(
    int FingerId, Vector2 Position, Vector2 StartPosition, Vector2 Delta, TouchPhase Phase, float Pressure);
