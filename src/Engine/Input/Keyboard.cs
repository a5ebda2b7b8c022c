using System.Text;

namespace Engine.Input;

/// <summary>The state of the keyboard in this frame.</summary>
[Exposed]
public static class Keyboard
{
    private static readonly ButtonStates keys = new(256);
    private static readonly ButtonStates noKeys = new(256);
    private static List<KeyStroke> strokes = [];
    private static List<KeyStroke> comingStrokes = [];

    /// <summary>Whether a developer tool has exclusive use of the keyboard: all other code sees no key pressed.</summary>
    public static bool IsClaimed { get; set; }

    /// <summary>Whether the code that runs now belongs to the developer tools, which can read a claimed keyboard.</summary>
    internal static bool IsToolRunning { get; set; }

    public static bool AnyHeld => VisibleKeys.AnyHeld;

    public static bool AnyPressed => VisibleKeys.AnyPressed;

    /// <summary>Keyboard events since the last frame, in order: keys with their repeats, and the entered characters.</summary>
    public static ReadOnlySpan<KeyStroke> Strokes => IsBlocked ? [] : System.Runtime.InteropServices.CollectionsMarshal.AsSpan(strokes);

    /// <summary>The horizontal movement axis, -1 to 1: A and left are negative, D and right positive.</summary>
    [Exposed] public static float Horizontal => Axis(Key.A, Key.Left, Key.D, Key.Right);

    /// <summary>The vertical movement axis, -1 to 1: S and down are negative, W and up positive.</summary>
    [Exposed] public static float Vertical => Axis(Key.S, Key.Down, Key.W, Key.Up);

    public static KeyModifiers Modifiers =>
        Held(Key.LeftShift, Key.RightShift, KeyModifiers.Shift) | Held(Key.LeftControl, Key.RightControl, KeyModifiers.Control)
        | Held(Key.LeftAlt, Key.RightAlt, KeyModifiers.Alt) | Held(Key.LeftCommand, Key.RightCommand, KeyModifiers.Command);

    [Exposed] public static bool IsHeld(Key key) => VisibleKeys.IsHeld((int)key);

    /// <summary>Whether the key was pressed since the last frame, not counting repeats.</summary>
    [Exposed] public static bool WasPressed(Key key) => VisibleKeys.WasPressed((int)key);

    /// <summary>A number that changes whenever the player switches the keyboard layout, and with it the labels of keys.</summary>
    [Exposed] public static int LayoutVersion { get; internal set; }

    /// <summary>
    /// Returns the label of a key on the player's keyboard, such as "Z" for <see cref="Key.W"/> on a French one. Empty for keys without a character.
    /// </summary>
    [Exposed]
    public static string GetLabel(Key key)
    {
        var code = SDL.SDL3.SDL_GetKeyFromScancode((SDL.SDL_Scancode)key, SDL.SDL_Keymod.SDL_KMOD_NONE, true);
        return Rune.IsValid((int)code) && !Rune.IsControl(new Rune((int)code)) ? new Rune((int)code).ToString().ToUpperInvariant().Trim() : "";
    }

    /// <summary>Whether the key was released since the last frame.</summary>
    public static bool WasReleased(Key key) => VisibleKeys.WasReleased((int)key);

    private static bool IsBlocked => IsClaimed && !IsToolRunning;

    private static ButtonStates VisibleKeys => IsBlocked ? noKeys : keys;

    internal static void Press(Key key, Rune label, KeyModifiers modifiers)
    {
        keys.Press((int)key);
        comingStrokes.Add(new KeyStroke(key, label, modifiers));
    }

    internal static void Release(Key key) => keys.Release((int)key);

    /// <summary>
    /// Removes the first key presses and characters of this frame once they are handled, and consumes their keys: a long frame can have the last
    /// letters of a text and the Return key after them.
    /// </summary>
    internal static void DropStrokes(int count)
    {
        foreach (var stroke in strokes.Take(count)) Take(stroke.Key);
        strokes.RemoveRange(0, count);
    }

    /// <summary>Consumes a key press once it is handled: <see cref="WasPressed"/> is false for the rest of this frame.</summary>
    internal static void Take(Key key) => keys.Take((int)key);

    internal static void Write(Rune character) => comingStrokes.Add(new KeyStroke(Key.None, character, KeyModifiers.None));

    internal static void BeginFrame()
    {
        keys.BeginFrame();
        (strokes, comingStrokes) = (comingStrokes, strokes);
        comingStrokes.Clear();
    }

    internal static void Reset()
    {
        IsClaimed = false;
        keys.Reset();
        strokes.Clear();
        comingStrokes.Clear();
    }

    /// <summary>
    /// Returns the value of a movement axis, -1 to 1, from two keys for each direction. 0 during text entry, so that typing doesn't move the hero.
    /// </summary>
    private static float Axis(Key less, Key alsoLess, Key more, Key alsoMore) => TextEntry.IsOn
        ? 0
        : (IsHeld(more) || IsHeld(alsoMore) ? 1 : 0) - (IsHeld(less) || IsHeld(alsoLess) ? 1 : 0);

    private static KeyModifiers Held(Key left, Key right, KeyModifiers modifier) =>
        IsHeld(left) || IsHeld(right) ? modifier : KeyModifiers.None;
}
