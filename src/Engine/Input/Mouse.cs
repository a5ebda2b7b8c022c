namespace Engine.Input;

/// <summary>The state of the mouse in this frame. On touch devices the first finger simulates it, with the left button held.</summary>
[Exposed]
public static class Mouse
{
    private static readonly ButtonStates buttons = new(8);
    private static Vector2 comingPosition;
    private static Vector2 comingWheel;
    private static bool wasSeen;

    /// <summary>The position in pixels from the bottom left of the window.</summary>
    [Exposed] public static Vector2 Position { get; private set; }

    /// <summary>The movement since the last frame, in pixels.</summary>
    [Exposed] public static Vector2 Delta { get; private set; }

    /// <summary>The scroll since the last frame, in notches: y is positive away from the player, x to the right.</summary>
    [Exposed] public static Vector2 Wheel { get; private set; }

    [Exposed] public static bool IsHeld(MouseButton button) => buttons.IsHeld((int)button);

    /// <summary>Whether the button was pressed since the last frame.</summary>
    [Exposed] public static bool WasPressed(MouseButton button) => buttons.WasPressed((int)button);

    /// <summary>Whether the button was released since the last frame.</summary>
    [Exposed] public static bool WasReleased(MouseButton button) => buttons.WasReleased((int)button);

    internal static void Press(MouseButton button) => buttons.Press((int)button);

    internal static void Release(MouseButton button) => buttons.Release((int)button);

    internal static void Move(Vector2 position)
    {
        comingPosition = position;
        if (wasSeen) return;
        // The first position is no movement.
        Position = position;
        wasSeen = true;
    }

    internal static void Scroll(Vector2 notches) => comingWheel += notches;

    internal static void BeginFrame()
    {
        buttons.BeginFrame();
        Delta = comingPosition - Position;
        Position = comingPosition;
        Wheel = comingWheel;
        comingWheel = default;
    }

    internal static void Reset()
    {
        buttons.Reset();
        Position = Delta = Wheel = comingPosition = comingWheel = default;
        wasSeen = false;
    }
}
