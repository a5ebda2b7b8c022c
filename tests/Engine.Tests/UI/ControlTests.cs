/*
 * Plays mouse, touch and keyboard input to a running user interface and checks how its controls,
 * lists and animations respond. Input goes into InputFeed, and nothing reacts to it until Run
 * advances the game loop, by 0.02 seconds a frame. The constructor sets up a screen of 800 by 600,
 * an event system and a root canvas, in whose middle new widgets appear, so many tests point at
 * (400, 300). Press, Release and Strike combine an input with the frames that it needs. Tests
 * count frames where timing matters, and count on a single frame where several inputs must arrive
 * together.
 */
using Engine.Graphics;
using Engine.Input;
using Engine.Tests.Graphics;
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;
using Engine.UI.Layout;
using Engine.UI.Theming;
using Engine.UI.Tweens;

namespace Engine.Tests.UI;

public sealed class ControlTests : GraphicsTest
{
    private readonly RectTransform canvas;

    public ControlTests()
    {
        // The tests contain fixed pointer coordinates that are only right for this size.
        GraphicsDevice.SetScreenSize(800, 600);
        // Input state is static, so it is cleared before the test and again in Dispose; otherwise
        // a key or button held at the end of one test would still be down in the next.
        InputFeed.Reset();
        new GameObject("Events").AddComponent<EventSystem>();
        canvas = Widgets.Create("Canvas", null, typeof(Canvas));
        // The event system and the canvas get two frames to start before any input arrives.
        Run(2);
    }

    public override void Dispose()
    {
        base.Dispose();
        InputFeed.Reset();
    }

    [Fact]
    public void A_button_reports_press_release_click_and_long_press()
    {
        var (button, heard) = AddRecordedButton();
        Press(button, 0);
        // 65 frames are 1.3 seconds, enough for a long press. A long press doesn't replace the
        // click, which still follows on release.
        Run(65);
        Release();
        Assert.Equal(["press", "long", "release", "click"], heard);

        heard.Clear();
        Press(button, 0);
        // The pointer leaves the button while it is held, so the release is reported but doesn't
        // count as a click.
        InputFeed.MoveMouse(new Vector2(10, 10));
        Run(2);
        Release();
        Assert.Equal(["press", "release"], heard);

        // The release is also reported when the button is disabled first.
        heard.Clear();
        Press(button, 0);
        button.GameObject.SetActive(false);
        Release();
        Assert.Equal(["press", "release"], heard);
    }

    [Fact]
    public void A_pressed_button_ignores_a_second_finger()
    {
        var (_, heard) = AddRecordedButton();
        Run(2);
        InputFeed.TouchDown(1, new Vector2(400, 300));
        Run(2);
        InputFeed.TouchDown(2, new Vector2(402, 300));
        Run(2);
        // The second finger goes down and up on the button while the first one holds it. Neither
        // may show up in the list.
        InputFeed.TouchUp(2);
        Run(2);
        InputFeed.TouchUp(1);
        // The first finger was down for only 6 frames. The long wait afterwards would reveal a
        // long-press timer that keeps running after the release.
        Run(65);
        Assert.Equal(["press", "release", "click"], heard);
    }

    [Fact]
    public void A_button_that_is_not_interactable_ignores_presses()
    {
        var (button, heard) = AddRecordedButton();
        button.Interactable = false;
        Press(button, 0);
        Release();
        Assert.Empty(heard);
        Assert.Equal(ControlState.Disabled, button.State);
    }

    [Fact]
    public void A_tap_clicks_once_and_leaves_no_hover_state()
    {
        int clicks = 0;
        var button = Widgets.Button("Go", canvas, () => clicks++);
        Run(2);
        InputFeed.TouchDown(7, new Vector2(400, 300));
        Run(2);
        Assert.Equal(ControlState.Pressed, button.State);
        InputFeed.TouchUp(7);
        // A mouse would still hover over the button after its release, but a finger that is gone
        // can't, so the state has to return to normal.
        Run(4);
        Assert.Equal((1, ControlState.Normal), (clicks, button.State));

        // A key ends the touch input, too. The cursor is still where the finger was, but the mouse hasn't moved there.
        Assert.True(EventSystem.Current!.IsByTouch);
        Strike(Key.X);
        Assert.Equal((false, ControlState.Normal), (EventSystem.Current.IsByTouch, button.State));
    }

    [Fact]
    public void A_slider_is_set_by_the_pointer_and_the_arrow_keys()
    {
        var slider = Widgets.Slider(canvas, 0, 0, 10);
        slider.WholeNumbers = true;
        ((RectTransform)slider.Transform).SizeDelta = new Vector2(218, 40);
        Press(slider, 0);
        Assert.Equal(5, slider.Value);
        // The middle of the range is 5. Over the full width of 218, 80 to the right is worth about
        // 3.7 of 10, and 8.7 is rounded to 9 because of WholeNumbers.
        InputFeed.MoveMouse(new Vector2(400 + 80, 300));
        Run(2);
        Assert.Equal(9, slider.Value);
        Release();
        // The press has also selected the slider, so the arrow keys reach it. Each strike takes
        // off one whole step, from 9 to 7.
        Strike(Key.Left);
        Strike(Key.Left);
        Assert.Equal(7, slider.Value);
    }

    /// <summary>
    /// A slider's handle is a point at its value, so both anchors are 0.2. A horizontal scroll bar
    /// at value 0 with a size of 0.2 has a handle from 0 to 0.2.
    /// </summary>
    [Theory]
    [InlineData(typeof(Slider), 0.2f)]
    [InlineData(typeof(ScrollBar), 0f)]
    public void Assigning_the_handle_of_a_slider_or_scroll_bar_places_it_at_the_current_value(Type kind, float from)
    {
        var control = new GameObject("By hand", kind).GetComponent<Selectable>()!;
        control.Transform.SetParent(canvas, keepWorldPlacement: false);
        var handle = new GameObject("Handle", typeof(Box)).GetComponent<Box>()!.RectTransform;
        handle.SetParent(control.Transform, keepWorldPlacement: false);
        // The handle is assigned last, when the value is already set, so that no later change of
        // the value can place it.
        if (control is Slider slider) (slider.Value, slider.Handle) = (0.2f, handle);
        if (control is ScrollBar bar) (bar.IsVertical, bar.Size, bar.Handle) = (false, 0.2f, handle);
        Assert.Equal((from, 0.2f), (handle.AnchorMin.X, handle.AnchorMax.X));
    }

    [Fact]
    public void A_dropdown_changes_its_value_by_pointer_or_keys_unless_cancelled()
    {
        var heard = new List<int>();
        var dropdown = Widgets.Dropdown(canvas, ["One", "Two", "Three"], 0, heard.Add);
        ((RectTransform)dropdown.Transform).SizeDelta = new Vector2(200, 40);
        Run(2);
        Press(dropdown, 0);
        Release();
        Assert.True(dropdown.IsOpen);
        var last = GameObject.Find("Three")!.GetComponent<UIButton>()!;
        Run(30);
        Press(last, 0);
        Release();
        Assert.Equal((false, 2), (dropdown.IsOpen, dropdown.Value));

        // From value 2, Return opens the list, Up moves to 1 and Return accepts it. The next
        // Return opens the list again and Escape closes it, which keeps the 1 and reports nothing,
        // so only 2 and 1 are heard.
        Strike(Key.Return);
        Strike(Key.Up);
        Strike(Key.Return);
        Strike(Key.Return);
        InputFeed.Press(Key.Escape);
        Run(1);
        Assert.Equal((false, 1), (dropdown.IsOpen, dropdown.Value));
        Assert.Equal([2, 1], heard);
    }

    [Fact]
    public void An_input_field_validates_typed_text_and_excludes_unfinished_IME_compositions_from_its_text()
    {
        var field = Widgets.Input(canvas, "ab", "");
        // Returning '\0' rejects a character. The emoji arrives as two surrogates, which are both
        // rejected, so typing "c!", the emoji and one more letter adds just two characters to
        // "ab".
        field.ValidateInput = (_, _, added) => char.IsSurrogate(added) || added == '!' ? '\0' : char.ToUpperInvariant(added);
        field.CharacterLimit = 6;
        Press(field, 0);
        Release();
        InputFeed.Type("c!\U0001F600中");
        Run(1);
        Assert.Equal("abC中", field.Text);

        // Shift and Left twice select the last two characters, and typing replaces them. With 2 of
        // 6 characters left, only four of the five typed letters fit.
        InputFeed.Press(Key.Left, KeyModifiers.Shift);
        InputFeed.Press(Key.Left, KeyModifiers.Shift);
        InputFeed.Type("xyzzy");
        Run(1);
        Assert.Equal("abXYZZ", field.Text);

        InputFeed.Press(Key.Home);
        InputFeed.Press(Key.Delete);
        // Delete has removed the "a" at the start. The composition is shown at the caret by the
        // label, but it isn't part of the text until the input method commits it.
        InputFeed.Compose("nihao", 5);
        Run(2);
        Assert.Equal(("bXYZZ", "nihaobXYZZ"), (field.Text, field.TextLabel!.Text));
        string? ended = null;
        field.EndEdit += text => ended = text;
        // Ending the input drops the unfinished composition: neither the reported text nor the
        // label may contain it.
        InputFeed.Press(Key.Return);
        Run(1);
        InputFeed.Release(Key.Return);
        Run(2);
        Assert.Equal(("bXYZZ", "bXYZZ", false), (ended, field.TextLabel.Text, field.IsFocused));
        Press(field, 0);
        // The caret inside the dropped composition was at 5 and must not carry over to the next
        // input.
        Assert.Equal(0, TextEntry.CompositionCaret);
    }

    [Fact]
    public void Keys_that_close_a_dropdown_or_end_text_input_are_consumed()
    {
        var dropdown = Widgets.Dropdown(canvas, ["One", "Two"], 0, static _ => { });
        Press(dropdown, 0);
        Release();
        Assert.True(dropdown.IsOpen);
        InputFeed.Press(Key.Escape);
        // A key counts as pressed for one frame, so the test runs exactly one and then asks
        // whether the dropdown has used up the key. Otherwise game code would react to the same
        // Escape.
        Run(1);
        Assert.Equal((false, false), (dropdown.IsOpen, Keyboard.WasPressed(Key.Escape)));
        // Both controls appear in the middle of the canvas, so the dropdown has to go before the
        // field is pressed.
        EngineObject.DestroyNow(dropdown.GameObject);

        var field = Widgets.Input(canvas, "", "");
        Press(field, 0);
        Release();
        Assert.True(field.IsFocused);
        // In a long frame, the last letter of a text and the Return key arrive together.
        InputFeed.Press(Key.E);
        InputFeed.Press(Key.Return);
        Run(1);
        Assert.Equal((false, false, false), (field.IsFocused, Keyboard.WasPressed(Key.E), Keyboard.WasPressed(Key.Return)));
    }

    [Fact]
    public void Text_typed_in_the_same_frame_as_Return_is_reported_before_it_is_submitted()
    {
        var field = Widgets.Input(canvas, "", "");
        Press(field, 0);
        Release();
        var heard = new List<string>();
        field.ValueChanged += text => heard.Add($"changed {text}");
        field.EndEdit += text => heard.Add($"ended {text}");
        // Clearing the text in the handler is itself a change, which is why a last "changed" with
        // an empty text follows the submission.
        field.Submitted += text =>
        {
            heard.Add($"submitted {text}");
            field.Text = "";
        };
        InputFeed.Type("hi");
        InputFeed.Press(Key.Return);
        Run(1);
        Assert.Equal(["changed hi", "ended hi", "submitted hi", "changed "], heard);
    }

    [Fact]
    public void Selected_text_is_copied_except_for_passwords_and_pasted_lines_are_joined_with_spaces()
    {
        var field = Widgets.Input(canvas, "open", "");
        Press(field, 0);
        Release();
        Command(Key.A, Key.C);
        Assert.Equal("open", Application.Clipboard);
        // Every run of line breaks, spaces and tabs becomes one space, and the break at the end
        // disappears. The old text is still selected, so pasting replaces it.
        Application.Clipboard = "a\r\n\nlamp, \nlit\tand open\n";
        Command(Key.V);
        Assert.Equal("a lamp, lit and open", field.Text);
        // A known clipboard text shows below that neither copying nor cutting a password has
        // touched it.
        Application.Clipboard = "open";

        field.IsPassword = true;
        field.Text = "sesame";
        // Cutting must also leave the text in place, not just the clipboard.
        Command(Key.A, Key.C, Key.X);
        Assert.Equal(("open", "sesame", "••••••"), (Application.Clipboard, field.Text, field.TextLabel!.Text));

        // Feeds all keys before one frame runs, so the selection by the first key has to be in
        // effect when the next key is handled.
        void Command(params Key[] keys)
        {
            foreach (var key in keys) InputFeed.Press(key, KeyModifiers.Control);
            Run(1);
        }
    }

    [Fact]
    public void Keyboard_navigation_reaches_every_control_on_a_camera_canvas()
    {
        var events = EventSystem.Current!;
        var screen = canvas.GetComponent<Canvas>()!;
        (screen.Mode, screen.Camera) = (CanvasMode.Camera, new GameObject("Eye").AddComponent<Engine.Rendering.Camera>());
        var column = Widgets.Column("Column", canvas, 8);
        GameObject first = Widgets.Button("First", column, static () => { }).GameObject, field = Widgets.Input(column, "", "Name").GameObject, last = Widgets.Button("Last", column, static () => { }).GameObject;
        Run(2);
        // Tab goes down the column, passes through the input field instead of being typed into it,
        // and wraps from the last control to the first.
        foreach (var expected in (GameObject[])[first, field, last, first])
        {
            Strike(Key.Tab);
            Assert.Equal(expected, events.Selected);
        }

        // Unlike Tab, the Up key doesn't wrap around: it stays at the first control.
        Strike(Key.Up);
        Assert.Equal(first, events.Selected);
        Strike(Key.Down);
        Assert.Equal(field, events.Selected);
    }

    [Fact]
    public void A_button_released_and_pressed_again_between_two_frames_reports_both_clicks()
    {
        var (button, heard) = AddRecordedButton();
        Press(button, 0);
        // Release and press arrive before the same frame. Code that compared just the button's
        // state between frames would see it held throughout and miss the click.
        InputFeed.ReleaseMouse(MouseButton.Left);
        InputFeed.PressMouse(MouseButton.Left, Mouse.Position);
        Run(1);
        Assert.Equal(["press", "release", "click", "press"], heard);
        Release();
        Assert.Equal(["press", "release", "click", "press", "release", "click"], heard);
    }

    [Fact]
    public void A_control_hidden_by_a_zero_scale_loses_the_keyboard_focus_unless_it_is_only_about_to_appear()
    {
        int clicks = 0;
        var button = Widgets.Button("Go", canvas, () => clicks++);
        // The control is selected while its scale is still zero, like a window at the start of its
        // opening animation. It must keep the focus over this frame, so that Return clicks it once
        // it is visible.
        canvas.LocalScale = Vector3.Zero;
        EventSystem.Current!.Select(button.GameObject);
        Run(1);
        canvas.LocalScale = Vector3.One;
        Run(1);
        Strike(Key.Return);
        // This time the control has been visible before, so hiding it takes the focus away and the
        // second Return doesn't click.
        canvas.LocalScale = Vector3.Zero;
        Strike(Key.Return);
        Assert.Equal((1, null), (clicks, EventSystem.Current.Selected));
    }

    [Fact]
    public void Disabling_an_input_field_ends_editing()
    {
        var field = Widgets.Input(canvas, "ab", "");
        Press(field, 0);
        Release();
        string? ended = null;
        field.EndEdit += text => ended = text;
        Assert.True(TextEntry.IsOn);

        // Editing ends within this call: the results are checked before another frame runs.
        field.GameObject.SetActive(false);
        Assert.Equal((false, "ab"), (TextEntry.IsOn, ended));
        // Activating the field again doesn't resume the input, so the typed letter is ignored.
        field.GameObject.SetActive(true);
        InputFeed.Type("c");
        Run(1);
        Assert.Equal("ab", field.Text);
    }

    [Fact]
    public void Field_that_is_selected_again_at_the_end_of_the_input_gets_the_select_event_last()
    {
        var field = Widgets.Input(canvas, "ab", "");
        var log = field.GameObject.AddComponent<FocusLog>();
        Press(field, 0);
        Release();
        // Selects the field again from within its own deselection. The events must still come in
        // the order of deselected, then selected, or the field would end up without focus although
        // it is the selected object.
        field.EndEdit += _ => EventSystem.Current?.Select(field.GameObject);
        EventSystem.Current!.Select(null);
        Assert.Equal(["selected", "deselected", "selected"], log.Events);
        Assert.True(field.IsFocused);
    }

    /// <summary>
    /// Records selection events in the order of their arrival. It sits on the field's own object,
    /// so it gets the same events as the field.
    /// </summary>
    private sealed class FocusLog : Behaviour, ISelectHandler, IDeselectHandler
    {
        public List<string> Events { get; } = [];

        public void OnSelect(UIEvent data) => Events.Add("selected");

        public void OnDeselect(UIEvent data) => Events.Add("deselected");
    }

    [Fact]
    public void The_input_method_gets_the_new_position_of_a_focused_field_that_moves()
    {
        var field = Widgets.Input(canvas, "", "");
        Press(field, 0);
        Release();
        // The field moves without any new input or change of focus, so the rectangle for the input
        // method has to be updated while the field is being edited.
        field.RectTransform.AnchoredPosition += new Vector2(0, 100);
        Run(2);
        Assert.Equal(field.RectTransform.FindScreenRect(), TextEntry.Field);
    }

    [Fact]
    public void The_text_of_a_focused_input_field_stays_beside_an_icon_that_a_layout_places()
    {
        var field = Widgets.Input(canvas, "ab", "");
        var (text, view) = (field.TextLabel!.RectTransform, (RectTransform)field.TextLabel.Transform.Parent!);
        view.GameObject.AddComponent<HorizontalLayoutGroup>();
        // The label asks for no width of its own and takes what the icon leaves, so the layout
        // doesn't grow with the text.
        var size = text.GameObject.AddComponent<LayoutElement>();
        (size.PreferredWidth, size.FlexibleWidth) = (0, 1);
        var icon = new GameObject("icon", typeof(RectTransform), typeof(Box), typeof(LayoutElement));
        icon.GetComponent<LayoutElement>()!.MinWidth = 40;
        icon.Transform.SetParent(view, keepWorldPlacement: false);
        // The first place among the siblings puts the icon to the left of the text.
        icon.Transform.SiblingIndex = 0;
        // It gets the focus before its first layout.
        Press(field, 0);
        Release();
        Run(2);
        // The layout alone determines this position: the text begins right after the 40 units of
        // the icon.
        Assert.Equal(40, text.RectIn(view).X - view.Rect.X, 0.1f);
        InputFeed.Type(new string('w', 100));
        Run(2);
        float end = text.RectIn(view).X;
        // The text already overflows, so one more letter has to scroll it left by about that
        // letter's width. If the layout put the label back to its place, or the scroll offset were
        // added twice, the shift would be out of this range.
        InputFeed.Type("w");
        Run(1);
        Assert.InRange(text.RectIn(view).X, end - 30, end - 1);
    }

    [Fact]
    public void An_input_field_scrolls_back_to_the_start_when_editing_ends()
    {
        var field = Widgets.Input(canvas, "", "");
        Run(2);
        var text = field.TextLabel!.RectTransform;
        float start = text.AnchoredPosition.X;
        // Editing ends once with Return and once by deactivating the field, and both ways have to
        // reset the scroll position.
        foreach (bool isClosed in (ReadOnlySpan<bool>)[false, true])
        {
            Press(field, 0);
            Release();
            InputFeed.Type(new string('w', 100));
            Run(2);
            // Makes sure that the long text has scrolled at all, or the check at the end would
            // pass without a reset.
            Assert.True(text.AnchoredPosition.X < start);
            if (isClosed) field.GameObject.SetActive(false);
            else Strike(Key.Return);
            field.Text = "hi";
            field.GameObject.SetActive(true);
            Run(1);
            Assert.Equal(start, text.AnchoredPosition.X);
        }
    }

    [Fact]
    public void A_tween_without_duration_respects_its_delay()
    {
        float? shown = null;
        Tweener.Start(canvas, 0, share => shown = share, delay: 0.1f);
        // Three frames are 0.06 seconds, less than the delay of 0.1; four more make 0.14. The
        // callback must not run early, not even with a share of 0, and then gets the final share
        // of 1.
        Run(3);
        Assert.Null(shown);
        Run(4);
        Assert.Equal(1, shown);
    }

    [Fact]
    public void A_canvas_group_that_is_not_interactable_disables_its_controls()
    {
        var group = canvas.GameObject.AddComponent<CanvasGroup>();
        var button = Widgets.Button("Go", canvas, static () => { });
        group.Interactable = false;
        // The state follows the group at once, without a frame in between. Disabling the group
        // lifts its effect in the same way.
        Assert.Equal(ControlState.Disabled, button.State);
        group.Enabled = false;
        Assert.Equal(ControlState.Normal, button.State);
    }

    [Fact]
    public void A_button_restyled_during_its_transition_keeps_the_new_style()
    {
        var button = Widgets.Button("Go", canvas, static () => { });
        button.Interactable = false;
        // One frame leaves the color transition to the disabled state unfinished when the role
        // changes.
        Run(1);
        button.GetComponent<Skin>()!.Role = SkinRole.Primary;
        var fill = button.GetComponent<Box>()!.Color;
        // A transition that went on with its old target colors would overwrite the new fill in
        // this frame.
        Run(1);
        Assert.Equal(fill, button.GetComponent<Box>()!.Color);
    }

    [Fact]
    public void A_list_scrolls_with_inertia_until_it_is_pressed_and_springs_back_at_its_end()
    {
        var list = Widgets.List(canvas, gap: 0);
        ((RectTransform)list.Transform).SizeDelta = new Vector2(300, 200);
        for (int i = 0; i < 50; i++) Widgets.ListRow(list.Content!);
        Run(3);
        // A vertical position of 1 is the top of the list, and 0 is its end.
        Assert.Equal(new Vector2(0, 1), list.NormalizedPosition);

        InputFeed.PressMouse(MouseButton.Left, new Vector2(400, 300));
        Run(2);
        for (int i = 1; i <= 5; i++)
        {
            InputFeed.MoveMouse(new Vector2(400, 300 + (i * 20)));
            Run(1);
        }

        float pulled = list.Content!.AnchoredPosition.Y;
        // The pointer moved by 100 pixels. The content may lag behind by up to 20 because a drag
        // can take a little movement to begin.
        Assert.InRange(pulled, 80, 101);
        InputFeed.ReleaseMouse(MouseButton.Left);
        Run(30);
        // After the release, the list has to travel at least 50 more on its own within 0.6
        // seconds.
        Assert.True(list.Content.AnchoredPosition.Y > pulled + 50);
        // On a row, on the scroll bar, and on a nested list.
        AssertStopsAt(400);
        AssertStopsAt(544);
        // Turns each row into a scroll view, so the press now lands on a nested list but still has
        // to stop the outer one.
        for (int i = 0; i < list.Content.ChildCount; i++) list.Content.GetChild(i).GameObject.AddComponent<ScrollView>();
        AssertStopsAt(400);

        list.NormalizedPosition = Vector2.Zero;
        // Pushes the content 120 beyond its end. Stopping the movement leaves the spring as the
        // only thing that can bring it back, within 1.8 seconds.
        list.Content.AnchoredPosition += new Vector2(0, 120);
        list.StopMovement();
        Run(90);
        Assert.Equal(0, list.NormalizedPosition.Y, 0.001f);

        // Sets the list in motion, presses at the given x and demands that the content stands
        // still from the first frame on. At a speed of 900 it would otherwise move far within the
        // 10 frames.
        void AssertStopsAt(float x)
        {
            list.Velocity = new Vector2(0, 900);
            InputFeed.PressMouse(MouseButton.Left, new Vector2(x, 300));
            Run(1);
            float stopped = list.Content.AnchoredPosition.Y;
            Run(10);
            Assert.Equal(stopped, list.Content.AnchoredPosition.Y);
            InputFeed.ReleaseMouse(MouseButton.Left);
            Run(1);
        }
    }

    [Fact]
    public void A_short_flick_scrolls_a_list_equally_far_at_every_frame_rate()
    {
        var list = Widgets.List(canvas, gap: 0);
        ((RectTransform)list.Transform).SizeDelta = new Vector2(300, 200);
        for (int i = 0; i < 80; i++) Widgets.ListRow(list.Content!);
        Run(3);
        foreach (bool isTouch in (ReadOnlySpan<bool>)[false, true])
        {
            foreach (int rate in (ReadOnlySpan<int>)[15, 30, 60, 144])
            {
                // The average of flicks that begin at different moments of a frame.
                float distance = 0;
                // The offset shifts the flick by tenths of a frame. At 15 frames a second it
                // matters much which part of the 0.1 seconds a frame sees, as only one or two
                // frames fall into it.
                for (int i = 0; i < 10; i++) distance += Flick(rate, i / 10f, isTouch) / 10;
                Assert.True(distance is > 500 and < 700, $"at {rate} frames a second (touch: {isTouch}): {distance}");
            }
        }

        // Moves the pointer by 120 pixels within 0.1 s.
        float Flick(int rate, float offset, bool isTouch)
        {
            list.NormalizedPosition = new Vector2(0, 1);
            list.StopMovement();
            // The last frame is pretended to have run before the flick began. At 15 frames a
            // second and an offset of 0.5, it was 33 ms ago, so the next one is due 33 ms into the
            // flick.
            double frame = 1.0 / rate, before = -offset * frame;
            // Feeds the pointer's position every millisecond, in steps of 1.2 pixels, and runs a
            // frame whenever one is due. A single frame can therefore receive many moves, as from
            // a real device.
            for (int i = 0; i <= 100; i++)
            {
                var position = new Vector2(400, 250 + (i * 1.2f));
                if (isTouch && i == 0) InputFeed.TouchDown(1, position);
                else if (isTouch) InputFeed.TouchMove(1, position);
                else if (i == 0) InputFeed.PressMouse(MouseButton.Left, position);
                else InputFeed.MoveMouse(position);
                for (; i * 0.001 - before >= frame; before += frame) GameLoop.RunFrame(frame);
            }

            if (isTouch) InputFeed.TouchUp(1);
            else InputFeed.ReleaseMouse(MouseButton.Left);
            // Four seconds let the list come to rest, so the returned position is the whole
            // distance from the top.
            for (double time = 0; time < 4; time += frame) GameLoop.RunFrame(frame);
            return list.Content!.AnchoredPosition.Y;
        }
    }

    /// <summary>The destroyed element can't forward the end of the drag, so the list has to detect it by itself.</summary>
    [Fact]
    public void A_list_can_be_scrolled_after_the_destruction_of_an_element_that_forwarded_a_drag_to_it()
    {
        var list = Widgets.List(canvas, gap: 0);
        ((RectTransform)list.Transform).SizeDelta = new Vector2(300, 200);
        for (int i = 0; i < 50; i++) Widgets.ListRow(list.Content!);
        var pad = Widgets.Create("Pad", canvas, typeof(Box));
        pad.SizeDelta = new Vector2(300, 200);
        // The pad is added after the list and covers it, so it gets the pointer events and the
        // list gets drags only through the forwarder.
        pad.GameObject.AddComponent<DragForwarder>().List = list;
        Run(3);
        InputFeed.PressMouse(MouseButton.Left, new Vector2(400, 300));
        Run(2);
        InputFeed.MoveMouse(new Vector2(400, 350));
        Run(2);
        // The pad disappears in the middle of the drag, so the list never gets an end event for
        // it.
        EngineObject.DestroyNow(pad.GameObject);
        InputFeed.ReleaseMouse(MouseButton.Left);
        Run(90);

        float before = list.Content!.AnchoredPosition.Y;
        InputFeed.Scroll(new Vector2(0, -1));
        Run(60);
        // One notch of the wheel has to move the content by exactly the sensitivity. A list that
        // still believed it was being dragged would not get there.
        Assert.Equal(before + list.ScrollSensitivity, list.Content.AnchoredPosition.Y, 0.1f);
        InputFeed.PressMouse(MouseButton.Left, new Vector2(400, 250));
        Run(2);
        InputFeed.MoveMouse(new Vector2(400, 270));
        Run(1);
        // The new drag covers 20 pixels, so the content may follow by at most that. Going on from
        // the old drag's starting point would make it jump further.
        Assert.InRange(list.Content.AnchoredPosition.Y, before + list.ScrollSensitivity, before + list.ScrollSensitivity + 21);
        InputFeed.ReleaseMouse(MouseButton.Left);
    }

    [Fact]
    public void Only_one_tab_of_a_row_is_selected_even_if_tabs_are_copied()
    {
        var row = Widgets.Create("Tabs", canvas);
        var first = Widgets.Tab("A", row);
        first.isOn = true;
        // The tab is on when it is copied, but the copies join the same row and must not leave
        // more than one tab on.
        UITab[] tabs = [first, GameObject.Instantiate(first, row), GameObject.Instantiate(first, row)];
        Assert.Equal([true, false, false], tabs.Select(static tab => tab.isOn));
        var heard = new List<bool>();
        tabs[2].actionChange = heard.Add;
        // The third tab is clicked on and then turned off by the click on the second, so its
        // callback hears true, then false.
        foreach (var tab in (ReadOnlySpan<UITab>)[tabs[2], tabs[1]]) tab.OnPointerClick(new PointerEvent());
        Assert.Equal([true, false], heard);

        // A copy of a tab with an explicit group has no effect on the original's group, and a copied row keeps its state.
        foreach (var tab in tabs) tab.group = canvas;
        // The copied tab is on and its group is the canvas. Adding the copy must not turn off the
        // tab that it was made from.
        GameObject.Instantiate(tabs[1], row);
        Assert.True(tabs[1].isOn);
        foreach (var tab in tabs) tab.group = row;
        Assert.Equal([false, true, false], TabsOf(GameObject.Instantiate(row, canvas)));

        // Reads the first three children, which are the copies of the original tabs; the row has a
        // fourth child by now.
        static bool[] TabsOf(Transform row) => [.. Enumerable.Range(0, 3).Select(i => row.GetChild(i).GetComponent<UITab>()!.isOn)];
    }

    [Fact]
    public void A_tab_turns_off_only_tabs_of_its_own_group()
    {
        var page = Widgets.Create("Page", canvas);
        // No group is set explicitly. The first two tabs share the canvas as their parent, while
        // the nested one belongs to the page, so it stays on.
        UITab first = Widgets.Tab("First", canvas), second = Widgets.Tab("Second", canvas), nested = Widgets.Tab("Nested", page);
        first.isOn = nested.isOn = true;
        second.isOn = true;
        Assert.Equal((false, true, true), (first.isOn, second.isOn, nested.isOn));
    }

    [Fact]
    public void A_shake_animation_restarted_after_its_object_was_moved_ends_at_the_new_position()
    {
        var shake = Widgets.Create("Thing", canvas, typeof(ShakeTween)).GetComponent<ShakeTween>()!;
        Run(3);
        var home = new Vector3(50, 20, 0);
        // The shake has begun by itself, so the object is away from its resting place when Play is
        // called again.
        Assert.NotEqual(default, shake.Transform.LocalPosition);
        shake.Play();
        // Restarting in the middle of a shake must not take the current offset for the new resting
        // place, or the object would drift with each restart.
        Assert.Equal(0, Vector3.Distance(default, shake.Transform.LocalPosition), 12f);
        // A move from outside does count as a new resting place, where the object has to end up
        // exactly.
        shake.Transform.LocalPosition = home;
        shake.Play();
        Run(80);
        Assert.Equal(home, shake.Transform.LocalPosition);
    }

    [Fact]
    public void A_window_resize_during_a_shake_animation_keeps_the_elements_distance_to_the_edge()
    {
        var shake = Widgets.Create("Thing", canvas, typeof(ShakeTween)).GetComponent<ShakeTween>()!;
        var place = (RectTransform)shake.Transform;
        (place.AnchorMin, place.AnchorMax, place.AnchoredPosition) = (Vector2.One, Vector2.One, new Vector2(-50));
        shake.Play();
        Run(3);
        // Anchored to a corner, the element's local position changes with the window. Returning to
        // a local position saved before the resize would put it at a wrong distance from the edge.
        GraphicsDevice.SetScreenSize(1000, 700);
        Run(80);
        Assert.Equal(new Vector2(-50), place.AnchoredPosition);
    }

    [Fact]
    public void A_tween_pauses_while_its_object_is_disabled()
    {
        var label = Widgets.Text("Rare", canvas, TextRole.Body);
        var fade = label.GameObject.AddComponent<CanvasGroupTween>();
        (fade.playOnEnable, fade.from) = (false, 1);
        bool isOver = false;
        fade.actionFinished = () => isOver = true;
        label.Color = Color.Red;
        label.FontSize = 40;
        fade.Play();
        Run(10);
        // Deactivating the canvas also deactivates the label below it. The 100 frames are 2
        // seconds, in which the tween must neither advance nor finish.
        canvas.GameObject.SetActive(false);
        Run(100);
        Assert.False(isOver);
        canvas.GameObject.SetActive(true);
        // The tween goes on where it paused and finishes. It fades through the canvas group, so
        // the label's color and font size must be unchanged.
        Run(60);
        Assert.Equal((true, Color.Red, 40f), (isOver, label.Color, label.FontSize));
    }

    /// <summary>Adds a button in the middle of the screen, and a list of the events that it reports.</summary>
    private (UIButton Button, List<string> Heard) AddRecordedButton()
    {
        // All callbacks add to this one list, so its order is the order of the events.
        var heard = new List<string>();
        var button = Widgets.Button("Go", canvas, () => heard.Add("click"));
        button.actionPress = () => heard.Add("press");
        button.actionRelease = () => heard.Add("release");
        button.actionLongPress = () => heard.Add("long");
        return (button, heard);
    }

    /// <summary>
    /// Presses the mouse at the center of the target, shifted sideways by the given distance in the
    /// target's own units. The first two frames let layouts finish before the position is read.
    /// World and screen coordinates are taken as equal, which suits a canvas that lies over the
    /// screen. The button stays down until Release.
    /// </summary>
    private static void Press(Component target, float aside)
    {
        Run(2);
        var place = target.Transform.TransformPoint(new Vector3(((RectTransform)target.Transform).Rect.Center + new Vector2(aside, 0), 0));
        InputFeed.PressMouse(MouseButton.Left, new Vector2(place.X, place.Y));
        Run(2);
    }

    private static void Release()
    {
        InputFeed.ReleaseMouse(MouseButton.Left);
        Run(2);
    }

    /// <summary>
    /// Holds the key down for one frame, so that it counts as pressed once, and then lets the
    /// release take effect.
    /// </summary>
    private static void Strike(Key key)
    {
        InputFeed.Press(key);
        Run(1);
        InputFeed.Release(key);
        Run(2);
    }

    /// <summary>
    /// Every frame lasts 0.02 seconds whatever the real time is, so 50 frames are one second in all
    /// delays and durations above.
    /// </summary>
    private static void Run(int frames)
    {
        for (int i = 0; i < frames; i++) GameLoop.RunFrame(0.02);
    }
}

/// <summary>Forwards drag events to a list.</summary>
internal sealed class DragForwarder : Behaviour, IBeginDragHandler, IDragHandler, IEndDragHandler
{
    /// <summary>
    /// Must be set before the first drag, as the handlers below use it without a check.
    /// </summary>
    public ScrollView? List { get; set; }

    public void OnBeginDrag(PointerEvent pointer) => List!.OnBeginDrag(pointer);

    public void OnDrag(PointerEvent pointer) => List!.OnDrag(pointer);

    public void OnEndDrag(PointerEvent pointer) => List!.OnEndDrag(pointer);
}
