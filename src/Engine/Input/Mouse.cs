namespace Engine.Input;

/// <summary>The state of the mouse in this frame. On touch devices the first finger simulates it, with the left button held.</summary>
[Exposed]
public static class Mouse
{
    /// <summary>
    /// The distance in pixels between two button events from which they are reported in separate frames. Below it, press and release of a short
    /// click stay together.
    /// </summary>
    private const float SplitDistance = 4;

    internal const int ButtonCount = 8;

    private static readonly ButtonStates buttons = new(ButtonCount);

    /// <summary>The presses and releases that no frame has reported yet.</summary>
    private static readonly Queue<(MouseButton Button, bool IsPress, Vector2 Position)> comingEvents = new();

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

    internal static void Press(MouseButton button) => comingEvents.Enqueue((button, true, comingPosition));

    internal static void Release(MouseButton button) => comingEvents.Enqueue((button, false, comingPosition));

    internal static void Move(Vector2 position)
    {
        comingPosition = position;
        if (wasSeen) return;
        // The first position is no movement.
        Position = position;
        wasSeen = true;
    }

    internal static void Scroll(Vector2 notches) => comingWheel += notches;

    /// <summary>
    /// Updates the state. The mouse is where its buttons were pressed or released, so that a quick drag within one long frame isn't taken for a click
    /// at its end: further movement is reported in the next frame.
    /// </summary>
    internal static void BeginFrame()
    {
        var position = comingEvents.TryPeek(out var first) ? first.Position : comingPosition;
        while (comingEvents.TryPeek(out var next) && Vector2.Distance(next.Position, position) < SplitDistance)
        {
            comingEvents.Dequeue();
            if (next.IsPress) buttons.Press((int)next.Button);
            else buttons.Release((int)next.Button);
        }

        buttons.BeginFrame();
        Delta = position - Position;
        Position = position;
        Wheel = comingWheel;
        comingWheel = default;
    }

    internal static void Reset()
    {
        buttons.Reset();
        comingEvents.Clear();
        Position = Delta = Wheel = comingPosition = comingWheel = default;
        wasSeen = false;
    }
}
