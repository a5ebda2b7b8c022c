/*
 * Drains the SDL event queue and turns each event into a call to the input feed or the main
 * window, or into the quit event. Pump polls until the queue is empty and hands each event to
 * Take, which uses the small helpers below to convert labels, texts, positions, buttons and
 * modifiers. InputFeed.BeginFrame comes last, once all events of this round have been fed in.
 * Without a main window nothing is polled, but the frame still begins.
 */
using System.Runtime.InteropServices;
using System.Text;
using Engine.Input;
using SDL;
using static SDL.SDL3;

namespace Engine.Platform;

/// <summary>Polls the events of the operating system at the start of each frame, and passes them to the window and the input.</summary>
internal static unsafe class SystemEvents
{
    /// <summary>Raised when the system asks the program to quit.</summary>
    public static event Action? QuitRequested;

    public static void Pump()
    {
        if (Window.Main is { } window)
        {
            SDL_Event happened;
            while (SDL_PollEvent(&happened)) Take(happened, window);
        }

        InputFeed.BeginFrame();
    }

    private static void Take(in SDL_Event happened, Window window)
    {
        // Events of types not listed here are dropped.
        switch (happened.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT:
                QuitRequested?.Invoke();
                break;

            case SDL_EventType.SDL_EVENT_KEY_DOWN:
                // The scancode names the physical key and the keycode its label in the current
                // layout. The cast needs the numbers of Key to equal SDL's scancodes.
                InputFeed.Press((Key)happened.key.scancode, Label(happened.key.key), Modifiers(happened.key.mod));
                break;
            case SDL_EventType.SDL_EVENT_KEY_UP:
                InputFeed.Release((Key)happened.key.scancode);
                break;
            case SDL_EventType.SDL_EVENT_KEYMAP_CHANGED:
                // Code that remembers this number can tell by comparison that key labels may have
                // changed.
                Keyboard.LayoutVersion++;
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                InputFeed.Type(Text(happened.text.text));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                InputFeed.Compose(Text(happened.edit.text), happened.edit.start);
                break;

            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                InputFeed.MoveMouse(window.ToPixels(happened.motion.x, happened.motion.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN:
                InputFeed.PressMouse(Button(happened.button.button), window.ToPixels(happened.button.x, happened.button.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                // Moves the mouse first, since ReleaseMouse takes no position and the button may
                // come up away from the last motion event.
                InputFeed.MoveMouse(window.ToPixels(happened.button.x, happened.button.y));
                InputFeed.ReleaseMouse(Button(happened.button.button));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                InputFeed.Scroll(new Vector2(happened.wheel.x, happened.wheel.y));
                break;

            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                InputFeed.TouchDown((long)happened.tfinger.fingerID, Finger(happened, window), happened.tfinger.pressure);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                InputFeed.TouchMove((long)happened.tfinger.fingerID, Finger(happened, window), happened.tfinger.pressure);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP or SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                // The flag tells a cancelled touch from a finger that was lifted.
                InputFeed.TouchUp((long)happened.tfinger.fingerID, happened.Type == SDL_EventType.SDL_EVENT_FINGER_CANCELED);
                break;

            case >= SDL_EventType.SDL_EVENT_WINDOW_FIRST and <= SDL_EventType.SDL_EVENT_WINDOW_LAST:
                window.Take(happened.window);
                // After the focus is lost, the event for a button's release may not arrive here,
                // so the release is fed in now.
                if (happened.Type == SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST) InputFeed.ReleaseMouse();
                break;
        }
    }

    /// <summary>
    /// SDL sets a high bit in keycodes without a character, which puts them above the Unicode
    /// range: F1 is 0x4000003A and yields the default rune, while 0x61 yields "a".
    /// </summary>
    private static Rune Label(SDL_Keycode key) => Rune.IsValid((int)key) ? new Rune((int)key) : default;

    /// <summary>
    /// Copies the native UTF-8 text into a managed string, so nothing keeps SDL's pointer. A null
    /// pointer gives an empty text.
    /// </summary>
    private static string Text(byte* text) => Marshal.PtrToStringUTF8((nint)text) ?? "";

    /// <summary>Converts a touch position from fractions of the window, from its top left, to pixels from its bottom left.</summary>
    private static Vector2 Finger(in SDL_Event happened, Window window) =>
        new(happened.tfinger.x * window.Width, (1 - happened.tfinger.y) * window.Height);

    /// <summary>
    /// SDL counts buttons from 1, with middle as 2 and right as 3. Those two are mapped by name,
    /// the others shift down by one: 1 becomes 0 and 4 becomes 3.
    /// </summary>
    private static MouseButton Button(byte number) => number switch
    {
        2 => MouseButton.Middle,
        3 => MouseButton.Right,
        _ => (MouseButton)(number - 1),
    };

    private static KeyModifiers Modifiers(SDL_Keymod held) =>
        If(held, SDL_Keymod.SDL_KMOD_SHIFT, KeyModifiers.Shift) | If(held, SDL_Keymod.SDL_KMOD_CTRL, KeyModifiers.Control)
        | If(held, SDL_Keymod.SDL_KMOD_ALT, KeyModifiers.Alt) | If(held, SDL_Keymod.SDL_KMOD_GUI, KeyModifiers.Command);

    /// <summary>
    /// The masks for SHIFT, CTRL, ALT and GUI each combine the left and right key, so one common
    /// bit is enough; comparing with the whole mask would demand both keys.
    /// </summary>
    private static KeyModifiers If(SDL_Keymod held, SDL_Keymod any, KeyModifiers modifier) =>
        (held & any) != 0 ? modifier : KeyModifiers.None;
}
