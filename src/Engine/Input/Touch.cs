namespace Engine.Input;

/// <summary>A finger on the touch screen in this frame.</summary>
/// <param name="FingerId">The smallest id that was free when the touch began; constant until it ends.</param>
/// <param name="Position">In pixels from the bottom left of the window.</param>
/// <param name="StartPosition">The position at which the touch began.</param>
/// <param name="Delta">The movement since the last frame, in pixels.</param>
/// <param name="Phase">What happened since the last frame.</param>
/// <param name="Pressure">0 to 1; always 1 if the screen doesn't measure it.</param>
public readonly record struct Touch(
    int FingerId, Vector2 Position, Vector2 StartPosition, Vector2 Delta, TouchPhase Phase, float Pressure);
