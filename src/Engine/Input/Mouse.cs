namespace Engine.Input;

/// <summary>The mouse in this frame. Where there is none, the first finger moves it and is its left button.</summary>
[Exposed]
public static class Mouse
{
    private static readonly ButtonStates buttons = new(8);
    private static Vector2 comingPosition;
    private static Vector2 comingWheel;
    private static bool wasSeen;

    /// <summary>In pixels from the bottom left of the window.</summary>
    [Exposed] public static Vector2 Position { get; private set; }

    /// <summary>The way it went since the last frame.</summary>
    [Exposed] public static Vector2 Delta { get; private set; }

    /// <summary>Notches since the last frame: y is positive away from the player, x to the right.</summary>
    [Exposed] public static Vector2 Wheel { get; private set; }

    [Exposed] public static bool IsHeld(MouseButton button) => buttons.IsHeld((int)button);

    /// <summary>The button went down since the last frame.</summary>
    [Exposed] public static bool WasPressed(MouseButton button) => buttons.WasPressed((int)button);

    /// <summary>The button came up since the last frame.</summary>
    [Exposed] public static bool WasReleased(MouseButton button) => buttons.WasReleased((int)button);

    internal static void Press(MouseButton button) => buttons.Press((int)button);

    internal static void Release(MouseButton button) => buttons.Release((int)button);

    internal static void Move(Vector2 position)
    {
        comingPosition = position;
        if (wasSeen) return;
        // Where it enters is no movement.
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
