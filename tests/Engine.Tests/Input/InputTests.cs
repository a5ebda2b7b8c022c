/*
 * Checks how events fed between frames become the state that Keyboard, Mouse, Touches and
 * TextEntry report. InputFeed collects the events, and GameLoop.RunFrame makes them visible, so
 * each test feeds, runs a frame and then reads. Key taps fit into one frame, while a mouse button
 * or touch that goes down and up at once is spread over two. The state is static and is reset
 * after each test.
 */
using Engine.Input;

namespace Engine.Tests.Input;

public sealed class InputTests : IDisposable
{
    public void Dispose() => InputFeed.Reset();

    [Fact]
    public void A_key_tap_between_two_frames_is_reported_in_exactly_one_frame()
    {
        InputFeed.Press(Key.Escape);
        InputFeed.Release(Key.Escape);
        InputFeed.Press(Key.W);
        GameLoop.RunFrame(0.01);
        // Both edges of the tap are visible in the same frame, though the key is no longer held. W
        // shows the contrast: pressed and still held.
        Assert.Equal((true, true, false), (Keyboard.WasPressed(Key.Escape), Keyboard.WasReleased(Key.Escape), Keyboard.IsHeld(Key.Escape)));
        Assert.Equal((true, true, 1f), (Keyboard.WasPressed(Key.W), Keyboard.IsHeld(Key.W), Keyboard.Vertical));

        // Without new events, the edges vanish after one frame, but W stays held until it is
        // released.
        GameLoop.RunFrame(0.01);
        Assert.Equal((false, false), (Keyboard.WasPressed(Key.Escape), Keyboard.WasReleased(Key.Escape)));
        Assert.Equal((false, true), (Keyboard.WasPressed(Key.W), Keyboard.IsHeld(Key.W)));
    }

    [Fact]
    public void Keyboard_events_keep_the_order_of_keys_and_characters()
    {
        InputFeed.Type("a你");
        InputFeed.Press(Key.Backspace);
        InputFeed.Type("b");
        // Text still being composed is kept apart from the strokes: "ni" must appear in TextEntry
        // only.
        InputFeed.Compose("ni", 2);
        GameLoop.RunFrame(0.01);
        Assert.Equal("a你<Backspace>b", string.Concat(Keyboard.Strokes.ToArray().Select(stroke => stroke.IsText ? $"{stroke.Character}" : $"<{stroke.Key}>")));
        Assert.Equal(("ni", 2), (TextEntry.Composition, TextEntry.CompositionCaret));
        GameLoop.RunFrame(0.01);
        Assert.Equal(0, Keyboard.Strokes.Length);
    }

    [Fact]
    public void The_caret_is_at_the_end_of_the_IME_composition_if_the_input_method_does_not_set_it()
    {
        // -1 stands for an unknown caret, which is then placed behind the text: 2 for "ni".
        InputFeed.Compose("ni", -1);
        GameLoop.RunFrame(0.01);
        Assert.Equal(2, TextEntry.CompositionCaret);
    }

    [Fact]
    public void A_tool_that_claims_the_keyboard_has_exclusive_input()
    {
        Keyboard.IsClaimed = true;
        InputFeed.Press(Key.W);
        GameLoop.RunFrame(0.01);
        Assert.Equal((false, false, 0f, 0), (Keyboard.IsHeld(Key.W), Keyboard.AnyPressed, Keyboard.Vertical, Keyboard.Strokes.Length));
        // No new frame runs here: the same press is hidden from the game and visible while the
        // tool runs.
        Keyboard.IsToolRunning = true;
        Assert.Equal((true, 1), (Keyboard.WasPressed(Key.W), Keyboard.Strokes.Length));
        Keyboard.IsToolRunning = false;
    }

    [Fact]
    public void A_short_touch_begins_and_ends_in_separate_frames_and_simulates_the_mouse()
    {
        // The system's touch numbers 77 and 78 are reported as fingers 0 and 1. The first touch
        // has already ended, but it must be seen to begin before it ends, so its end waits for the
        // next frame.
        InputFeed.TouchDown(77, new Vector2(10, 20));
        InputFeed.TouchDown(78, new Vector2(50, 50));
        InputFeed.TouchUp(77);
        GameLoop.RunFrame(0.01);
        Assert.Equal([(0, TouchPhase.Began), (1, TouchPhase.Began)], Shown());
        Assert.Equal((true, new Vector2(10, 20)), (Mouse.WasPressed(MouseButton.Left), Mouse.Position));

        InputFeed.TouchMove(78, new Vector2(53, 54));
        GameLoop.RunFrame(0.01);
        Assert.Equal([(0, TouchPhase.Ended), (1, TouchPhase.Moved)], Shown());
        // (53, 54) - (50, 50) = (3, 4).
        Assert.Equal(new Vector2(3, 4), Touches.Get(1).Delta);

        InputFeed.TouchDown(79, default);
        GameLoop.RunFrame(0.01);
        // The new touch becomes finger 2, although finger 0 has gone.
        Assert.Equal([(1, TouchPhase.Stationary), (2, TouchPhase.Began)], Shown());
    }

    [Fact]
    public void A_quick_drag_within_one_frame_is_reported_where_it_began_and_ended()
    {
        InputFeed.PressMouse(MouseButton.Left, new Vector2(10, 10));
        InputFeed.MoveMouse(new Vector2(60, 10));
        InputFeed.ReleaseMouse(MouseButton.Left);
        // This move comes after the release and must wait for a third frame, or the release would
        // be reported at 90 instead of 60.
        InputFeed.MoveMouse(new Vector2(90, 10));
        GameLoop.RunFrame(0.01);
        Assert.Equal((10, true, true), (Mouse.Position.X, Mouse.WasPressed(MouseButton.Left), Mouse.IsHeld(MouseButton.Left)));
        GameLoop.RunFrame(0.01);
        // The drag from 10 to 60 and the release arrive together, so code that handles the release
        // sees the full distance of 50.
        Assert.Equal((60, 50, true), (Mouse.Position.X, Mouse.Delta.X, Mouse.WasReleased(MouseButton.Left)));
        GameLoop.RunFrame(0.01);
        Assert.Equal((90, false), (Mouse.Position.X, Mouse.WasReleased(MouseButton.Left)));

        // A touch follows the same rule: it begins at 10, and its last frame carries both the
        // movement of 50 and the end.
        InputFeed.TouchDown(5, new Vector2(10, 10));
        InputFeed.TouchMove(5, new Vector2(60, 10));
        InputFeed.TouchUp(5);
        GameLoop.RunFrame(0.01);
        Assert.Equal((10, TouchPhase.Began), (Touches.Get(0).Position.X, Touches.Get(0).Phase));
        GameLoop.RunFrame(0.01);
        Assert.Equal((50, TouchPhase.Ended), (Touches.Get(0).Delta.X, Touches.Get(0).Phase));
    }

    [Fact]
    public void The_mouse_is_reported_as_a_touch_only_if_IncludeMouse_is_set()
    {
        InputFeed.PressMouse(MouseButton.Left, new Vector2(5, 5));
        GameLoop.RunFrame(0.01);
        Assert.Equal(0, Touches.Count);
        // The button has to go up first, so that the press below counts as a new one.
        InputFeed.ReleaseMouse(MouseButton.Left);

        Touches.IncludeMouse = true;
        InputFeed.PressMouse(MouseButton.Left, new Vector2(5, 5));
        GameLoop.RunFrame(0.01);
        InputFeed.MoveMouse(new Vector2(8, 5));
        GameLoop.RunFrame(0.01);
        // The mouse takes finger number 0, and its movement from 5 to 8 gives the delta of 3.
        Assert.Equal((0, new Vector2(3, 0), TouchPhase.Moved), (Touches.Get(0).FingerId, Touches.Get(0).Delta, Touches.Get(0).Phase));
    }

    private static IEnumerable<(int, TouchPhase)> Shown() => Touches.All.ToArray().Select(touch => (touch.FingerId, touch.Phase));
}
