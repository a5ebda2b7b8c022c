using System.Text;

namespace Engine.Input;

/// <summary>
/// The entry point of all input, from the system or simulated by tests and tools. Sensor values change at once, all else takes effect in
/// <see cref="BeginFrame"/>.
/// </summary>
[Exposed]
public static class InputFeed
{
    private const long MouseFinger = -1;

    /// <summary>The finger that simulates the mouse until it is lifted, or null.</summary>
    private static long? pointingFinger;

    // ---- Keys ------------------------------------------------------------------------------------------------

    /// <summary>Reports a key press, or the repetition of a held key.</summary>
    [Exposed]
    public static void Press(Key key, KeyModifiers modifiers = KeyModifiers.None) =>
        Keyboard.Press(key, key is >= Key.A and <= Key.Z ? new Rune('a' + (key - Key.A)) : default, modifiers);

    internal static void Press(Key key, Rune label, KeyModifiers modifiers) => Keyboard.Press(key, label, modifiers);

    [Exposed] public static void Release(Key key) => Keyboard.Release(key);

    /// <summary>Reports entered text. The system only does so while a text field is focused.</summary>
    [Exposed]
    public static void Type(string text)
    {
        foreach (var character in text.EnumerateRunes()) Keyboard.Write(character);
    }

    /// <summary>Sets the text that an input method is composing; an empty one ends the composition.</summary>
    public static void Compose(string text, int caret) => TextEntry.Compose(text, caret);

    // ---- Mouse -----------------------------------------------------------------------------------------------

    /// <summary>Moves the mouse to a position in pixels from the bottom left of the window.</summary>
    [Exposed]
    public static void MoveMouse(Vector2 position)
    {
        Mouse.Move(position);
        Touches.Move(MouseFinger, position, 1);
    }

    [Exposed]
    public static void PressMouse(MouseButton button, Vector2 position)
    {
        MoveMouse(position);
        Mouse.Press(button);
        if (button == MouseButton.Left && Touches.IncludeMouse) Touches.Begin(MouseFinger, position, 1);
    }

    [Exposed]
    public static void ReleaseMouse(MouseButton button)
    {
        Mouse.Release(button);
        if (button == MouseButton.Left) Touches.End(MouseFinger, TouchPhase.Ended);
    }

    /// <summary>Releases all mouse buttons. Called when the window loses the focus, since a release in another window isn't reported.</summary>
    internal static void ReleaseMouse()
    {
        for (var button = MouseButton.Left; (int)button < Mouse.ButtonCount; button++) ReleaseMouse(button);
    }

    [Exposed] public static void Scroll(Vector2 notches) => Mouse.Scroll(notches);

    // ---- Touches ---------------------------------------------------------------------------------------------

    /// <summary>Begins a touch. Later calls refer to it by <paramref name="finger"/>; the game sees a <see cref="Touch.FingerId"/>.</summary>
    /// <param name="position">In pixels from the bottom left of the window.</param>
    /// <param name="pressure">0 to 1.</param>
    [Exposed]
    public static void TouchDown(long finger, Vector2 position, float pressure = 1)
    {
        Touches.Begin(finger, position, pressure);
        if (pointingFinger is not null) return;
        pointingFinger = finger;
        Mouse.Move(position);
        Mouse.Press(MouseButton.Left);
    }

    [Exposed]
    public static void TouchMove(long finger, Vector2 position, float pressure = 1)
    {
        Touches.Move(finger, position, pressure);
        if (pointingFinger == finger) Mouse.Move(position);
    }

    [Exposed]
    public static void TouchUp(long finger, bool cancelled = false)
    {
        Touches.End(finger, cancelled ? TouchPhase.Cancelled : TouchPhase.Ended);
        if (pointingFinger != finger) return;
        pointingFinger = null;
        Mouse.Release(MouseButton.Left);
    }

    // ---- Sensors ---------------------------------------------------------------------------------------------

    public static void Accelerate(Vector3 acceleration)
    {
        Sensors.HasAccelerometer = true;
        Sensors.Acceleration = acceleration;
    }

    [Exposed] public static void Turn(Quaternion attitude, Vector3 gravity) => Sensors.Turn(attitude, gravity);

    // ---- Frames ----------------------------------------------------------------------------------------------

    /// <summary>Resets all devices to their initial state.</summary>
    public static void Reset()
    {
        Keyboard.Reset();
        Mouse.Reset();
        Touches.Reset();
        Sensors.Reset();
        TextEntry.End();
        pointingFinger = null;
    }

    /// <summary>Makes the input since the last frame visible to this frame.</summary>
    internal static void BeginFrame()
    {
        Keyboard.BeginFrame();
        Mouse.BeginFrame();
        Touches.BeginFrame();
        TextEntry.BeginFrame();
    }
}
