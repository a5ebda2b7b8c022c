/*
 * Drives the GUI as a user would: tests feed mouse and keyboard events to InputFeed, run whole
 * frames with GameLoop.RunFrame, and then read the state of the components. The constructor sets
 * up a larger screen and the EveryControl tool, which stays open beside the small components that
 * single tests add. Positions in the tests are measured from the top left corner; At converts them
 * for InputFeed. Input takes effect only in a frame, so checks must come after Run.
 */
using Engine.Graphics;
using Engine.Gui;
using Engine.Input;
using Engine.Tests.Graphics;

namespace Engine.Tests.Gui;

public sealed class ImmediateTests : GraphicsTest
{
    private readonly EveryControl tool;

    public ImmediateTests()
    {
        // The base constructor has just set the screen to 64 x 64, but the console reaches to
        // (1250, 660). The height must agree with the 720 in At.
        GraphicsDevice.SetScreenSize(1280, 720);
        InputFeed.Reset();
        tool = new GameObject("Tool").AddComponent<EveryControl>();
        // Gives the layout a few frames to settle before a test clicks at fixed positions.
        Run(3);
    }

    public override void Dispose()
    {
        // Input state is static, so a key or button still held would reach the next test.
        InputFeed.Reset();
        base.Dispose();
    }

    [Fact]
    public void Clicks_and_typed_text_reach_a_tool_window_and_dragging_moves_it()
    {
        Click(380, 180);
        Assert.Equal(1, tool.Clicks);

        // A quick click begins and ends between two frames.
        InputFeed.PressMouse(MouseButton.Left, At(300, 95));
        InputFeed.ReleaseMouse(MouseButton.Left);
        // The press is reported in the first frame and the release in the second, though both were
        // fed before either.
        Run(2);
        Assert.True(TextEntry.Field.Contains(At(300, 95)));
        // Moves the caret to the front, so that "Sir " goes before the name instead of into it.
        InputFeed.Press(Key.Home);
        InputFeed.Type("Sir ");
        Run(1);
        Assert.Equal("Sir Aldwin 林", tool.HeroName);

        // Grabs the title strip 10 below the top edge of the window. Moving by (100, 50) takes its
        // corner from (20, 20) to (120, 70).
        InputFeed.PressMouse(MouseButton.Left, At(60, 30));
        Run(1);
        InputFeed.MoveMouse(At(160, 80));
        Run(1);
        InputFeed.ReleaseMouse(MouseButton.Left);
        Run(2);
        Assert.Equal(new Vector2(120, 70), tool.ControlsPlace.Min);
        // The button has moved with its window, from (380, 180) by (100, 50).
        Click(480, 230);
        Assert.Equal(2, tool.Clicks);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_number_field_keeps_the_entered_text_while_its_value_is_clamped()
    {
        var field = new GameObject("Field").AddComponent<BoundedNumber>();
        Run(2);
        Click(600, 40);
        // The text goes from "15" to "1" and then "16" within one frame, so the strokes must be
        // applied in order.
        InputFeed.Press(Key.Backspace);
        InputFeed.Type("6");
        Run(1);
        Assert.Equal(16, field.Number);
        InputFeed.Press(Key.Home);
        // Leaves "6" in the field, while the component raises the number to 10. The "0" typed next
        // must give "60"; had the text been replaced by the clamped value, it would give "100".
        InputFeed.Press(Key.Delete);
        Run(1);
        Assert.Equal(10, field.Number);
        InputFeed.Press(Key.End);
        InputFeed.Type("0");
        Run(1);
        Assert.Equal(60, field.Number);
    }

    [Fact]
    public void A_number_field_disabled_while_focused_ignores_typed_text()
    {
        var field = new GameObject("Field").AddComponent<BoundedNumber>();
        Run(2);
        Click(600, 40);
        InputFeed.Type("0");
        Run(1);
        Assert.Equal(150, field.Number);

        // The field still has the focus here. If it took the "7", the number would be 1507.
        field.IsEnabled = false;
        InputFeed.Type("7");
        Run(1);
        Assert.Equal(150, field.Number);
    }

    [Fact]
    public void An_exception_in_one_window_does_not_affect_the_others()
    {
        tool.Fails = true;
        Run(1);
        Assert.Contains("This window fails.", Errors[0]);
        // Emptied so that the lines found below can only come from the next frame, in which the
        // other window fails again.
        tool.LinesShown.Clear();
        Run(1);
        Assert.NotEmpty(tool.LinesShown);
    }

    [Fact]
    public void A_virtualized_list_fills_its_column_and_draws_only_visible_rows()
    {
        Assert.Equal(0, tool.LinesShown[0]);
        // The range leaves room for partly visible rows, but fails if the list doesn't fill the
        // column or draws far more than fits.
        Assert.InRange(tool.LinesShown.Count, 22, 28);

        // The pointer must be over the console before the wheel turns, hence a frame of its own.
        InputFeed.MoveMouse(At(900, 400));
        Run(1);
        InputFeed.Scroll(new Vector2(0, -10_000));
        Run(1);
        Assert.Equal(9999, tool.LinesShown[^1]);
        Assert.InRange(tool.LinesShown.Count, 22, 28);
    }

    [Fact]
    public void A_list_fits_its_window_after_each_page_switch()
    {
        var pages = new GameObject("Pages").AddComponent<TwoPages>();
        for (int page = 0; page < 4; page++)
        {
            // The first pass switches to the second page, so four passes show each page twice and
            // cover both directions.
            pages.IsSecond = !pages.IsSecond;
            Run(3);
            Assert.InRange(pages.RowsShown, 10, 25);
        }
    }

    [Fact]
    public void Each_component_receives_clicks_on_its_buttons_outside_windows_unless_a_window_covers_them()
    {
        var first = new GameObject("First").AddComponent<FreeButton>();
        var second = new GameObject("Second").AddComponent<FreeButton>();
        (first.Place, second.Place) = (new Rect(500, 5, 80, 20), new Rect(600, 5, 80, 20));
        Run(2);
        Click(540, 15);
        Click(640, 15);
        // Now the button lies beneath the controls window, which must take the click at (300,
        // 300); both counts stay at 1.
        second.Place = tool.ControlsPlace;
        Run(2);
        Click(300, 300);
        Assert.Equal((1, 1), (first.Clicks, second.Clicks));
    }

    [Fact]
    public void A_box_keeps_the_background_tint_that_was_set_when_it_began()
    {
        // The tool's windows would otherwise cover the small screen from which the pixel is read.
        EngineObject.DestroyNow(tool.GameObject);
        GraphicsDevice.SetScreenSize(Size, Size);
        new GameObject("Box").AddComponent<TintedBox>();
        Run(2);
        var picture = new Texture2D(Size, Size);
        picture.ReadFromScreen();
        Assert.Equal(Color.Red, picture.GetPixel(Size / 2, Size / 2));
    }

    [Fact]
    public void An_area_takes_no_space_in_the_surrounding_layout_even_if_its_height_fits_its_content()
    {
        var overlay = new GameObject("Overlay").AddComponent<Overlay>();
        Run(2);
        Assert.Equal(0, overlay.LabelPlace.Y);
    }

    /// <summary>
    /// Turns a position measured from the top into one measured from the bottom, as InputFeed
    /// expects: (300, 95) becomes (300, 625).
    /// </summary>
    private static Vector2 At(float x, float y) => new(x, 720 - y);

    /// <summary>
    /// Runs frames between press and release, unlike the quick click that one test feeds by hand.
    /// </summary>
    private static void Click(float x, float y)
    {
        InputFeed.PressMouse(MouseButton.Left, At(x, y));
        Run(2);
        InputFeed.ReleaseMouse(MouseButton.Left);
        Run(2);
    }

    private static void Run(int frames)
    {
        for (int i = 0; i < frames; i++) GameLoop.RunFrame(0.02);
    }

    /// <summary>A window with two pages. Both have a long list; on the second one it is in a column, below a heading.</summary>
    private sealed class TwoPages : Behaviour
    {
        /// <summary>
        /// Both pages use this scroll position, so a switch keeps it although the height of the
        /// list changes.
        /// </summary>
        private Vector2 position;

        public bool IsSecond { get; set; }

        public int RowsShown { get; private set; }

        protected internal override void OnGui() => Immediate.Window(0, new Rect(0, 0, 400, 400), Draw);

        private void Draw(int id)
        {
            // Counts the rows of the latest call only.
            RowsShown = 0;
            if (!IsSecond)
            {
                DrawList();
                return;
            }

            // The column and the box stay open until the method returns, so the list drawn last is
            // inside both.
            using var column = Immediate.Column(height: Immediate.Fill);
            Immediate.Label("Names");
            using var box = Immediate.Box(height: Immediate.Fill);
            DrawList();
        }

        private void DrawList()
        {
            foreach (var _ in Immediate.Rows(ref position, 1000)) RowsShown++;
        }
    }

    private sealed class FreeButton : Behaviour
    {
        public Rect Place { get; set; }

        public int Clicks { get; private set; }

        protected internal override void OnGui()
        {
            if (Immediate.Button(Place, "Count")) Clicks++;
        }
    }

    private sealed class Overlay : Behaviour
    {
        public Rect LabelPlace { get; private set; }

        protected internal override void OnGui()
        {
            // The area is closed before the next space is reserved, so that space shows whether
            // the area has moved the surrounding layout.
            using (Immediate.Area(new Rect(900, 10, 100, 0))) Immediate.Label("At the right");
            LabelPlace = Immediate.Reserve("At the top");
        }
    }

    private sealed class TintedBox : Behaviour
    {
        private readonly GuiStyle white = new() { Background = Color.White };

        protected internal override void OnGui()
        {
            Immediate.BackgroundTint = Color.Red;
            using var box = Immediate.Area(new Rect(0, 0, 64, 64), white);
            // The area is still open here and closes at the end of the method. The white
            // background is red only if the tint was remembered from the beginning.
            Immediate.BackgroundTint = Color.White;
        }
    }

    private sealed class BoundedNumber : Behaviour
    {
        public int Number { get; private set; } = 15;

        public bool IsEnabled { get; set; } = true;

        /// <summary>
        /// Uses window number 0 like the tool that is open at the same time, so numbers need to be
        /// unique only within a component.
        /// </summary>
        protected internal override void OnGui() => Immediate.Window(0, new Rect(500, 10, 200, 60), _ =>
        {
            Immediate.Enabled = IsEnabled;
            // The clamped number is passed back in on the next call, while the field may still
            // show a smaller one, such as "6" for 10.
            Number = Math.Max(10, Immediate.NumberField(Number));
        });
    }
}
