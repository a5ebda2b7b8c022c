/*
 * Builds small trees of interface objects in code and drives their components by direct calls or
 * by running frames of 0.02 seconds. The handlers of the buttons, the drag targets and the
 * tutorial filter append words to one shared list, so a single joined text proves both which
 * events arrived and in which order. The other tests compare textures, camera positions, colours
 * and layout positions with worked values. xUnit creates a new instance for each test case, which
 * gives it a fresh root and an empty list, while Dispose clears what outlives the instance.
 */
using Engine.Input;
using Engine.Rendering;
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;
using Engine.UI.Layout;
using KX.Game;
using KX.Utility;

namespace Client.Tests.UI;

public sealed class InterfaceComponentTests : IDisposable
{
    private readonly RectTransform root = MakeRect(null, 300, 200);

    /// <summary>The events of the tutorial filter and its targets.</summary>
    private readonly List<string> heard = [];

    public void Dispose()
    {
        Scenes.DestroyAll();
        // The flag is static, so a panel left open by a failed test would otherwise influence the
        // next one.
        UIInverted.isSecondPanel = false;
    }

    [Fact]
    public void Tutorial_filter_sends_its_pointer_events_to_its_target_and_releases_a_pressed_target_before_it_sets_another()
    {
        var (first, second) = (AddButton("A"), AddButton("B"));
        var filter = root.GameObject.AddComponent<GuideEventFilter>();
        (filter.actionPointDown, filter.actionPointUp, filter.actionClick) = (() => heard.Add("down"), () => heard.Add("up"), () => heard.Add("click"));

        // No target is set yet, so this adds only the filter's own "click" to the list.
        filter.InvokePointClick();
        filter.SetGuideTarget(first.GameObject);
        filter.InvokePointDown();
        Assert.Equal(ControlState.Pressed, first.State);
        // The old target is released before the new one is set.
        filter.SetGuideTarget(second.GameObject);
        Assert.Equal(ControlState.Normal, first.State);
        // The expected text has no second "click": a pointer that is dragging mustn't run
        // actionClick.
        filter.OnPointerClick(new PointerEvent { IsDragging = true });
        filter.TriggerBtnEvent(first.GameObject);
        filter.ReleaseGuideTarget();
        // Releasing twice is allowed. The expected text ends with a single "up" after "A", so the
        // second call adds nothing.
        filter.ReleaseGuideTarget();
        Assert.Equal("click, A pressed, down, up, B, A, up", string.Join(", ", heard));
    }

    [Fact]
    public void In_the_tutorial_a_click_goes_to_the_pressed_button_even_if_the_target_changes_on_release()
    {
        var (first, second) = (AddButton("A"), AddButton("B"));
        var filter = root.GameObject.AddComponent<GuideEventFilter>();
        (filter.actionPointDown, filter.actionClick) = (() => heard.Add("down"), () => heard.Add("click"));
        filter.SetGuideTarget(first.GameObject);
        // This runs in the middle of the tap, after the press of A and before its click. The click
        // must still reach A, although B is the target by then.
        filter.actionPointUp = () => filter.SetGuideTarget(second.GameObject);
        var tap = new PointerEvent();
        filter.OnPointerDown(tap);
        filter.OnPointerUp(tap);
        filter.OnPointerClick(tap);
        Assert.Equal("A pressed, down, A, click", string.Join(", ", heard));

        // The released target sets the next one itself.
        second.actionRelease = () => filter.SetGuideTarget(first.GameObject);
        (filter.actionPointUp, filter.actionPointDown, filter.actionClick) = (null, null, null);
        // B is the target here. Releasing it runs its actionRelease, which makes A the target
        // again, and the click that follows must go to A and not to B.
        filter.InvokePointDown();
        filter.ReleaseGuideTarget();
        filter.InvokePointClick();
        // The filter's own actions were set to null above, otherwise "click" would be the last
        // entry.
        Assert.Equal("A", heard[^1]);
    }

    /// <summary>
    /// A change on "down" comes before the drag begins, so neither object hears of it. A change on
    /// "begin" or "drag" ends the drag for A at once, and the later drag events reach nobody. With
    /// "up" and "end" both drags have already been delivered to A. B never appears, because no drag
    /// began on it.
    /// </summary>
    [Theory]
    [InlineData("down", "")]
    [InlineData("begin", "A begins, A ends")]
    [InlineData("drag", "A begins, A drags, A ends")]
    [InlineData("up", "A begins, A drags, A drags, A ends")]
    [InlineData("end", "A begins, A drags, A drags, A ends")]
    public void In_the_tutorial_a_drag_ends_for_the_object_where_it_began_even_if_the_target_changes_meanwhile(string change, string events)
    {
        var filter = root.GameObject.AddComponent<GuideEventFilter>();
        filter.SetGuideTarget(AddDragTarget("A"));
        // This may run more than once in a case, as OnDrag is called twice, and makes a new object
        // B each time.
        Action setNext = () => filter.SetGuideTarget(AddDragTarget("B"));
        if (change == "down") filter.actionPointDown = setNext;
        if (change == "begin") filter.actionBeginDrag = setNext;
        if (change == "drag") filter.actionDrag = setNext;
        if (change == "up") filter.actionPointUp = setNext;
        if (change == "end") filter.actionEndDrag = setNext;

        // The order in which the event system sends them.
        var pointer = new PointerEvent();
        filter.OnPointerDown(pointer);
        pointer.IsDragging = true;
        filter.OnBeginDrag(pointer);
        filter.OnDrag(pointer);
        filter.OnDrag(pointer);
        filter.OnPointerUp(pointer);
        filter.OnPointerClick(pointer);
        filter.OnEndDrag(pointer);
        Assert.Equal(events, string.Join(", ", heard));

        GameObject AddDragTarget(string name)
        {
            var target = new GameObject(name);
            target.AddComponent<DragRecorder>().Events = heard;
            return target;
        }
    }

    private sealed class DragRecorder : Behaviour, IBeginDragHandler, IDragHandler, IEndDragHandler
    {
        /// <summary>
        /// AddDragTarget replaces this list with the shared one, so the entries of A and B would
        /// appear in one order.
        /// </summary>
        public List<string> Events { get; set; } = [];

        public void OnBeginDrag(PointerEvent pointer) => Events.Add($"{Name} begins");

        public void OnDrag(PointerEvent pointer) => Events.Add($"{Name} drags");

        public void OnEndDrag(PointerEvent pointer) => Events.Add($"{Name} ends");
    }

    /// <summary>
    /// A press is recorded as "A pressed" and a click as the bare name, which lets the expected
    /// texts tell them apart.
    /// </summary>
    private UIButton AddButton(string name)
    {
        var button = MakeRect(root, 10, 10).GameObject.AddComponent<UIButton>();
        button.actionPress = () => heard.Add($"{name} pressed");
        button.actionClick = () => heard.Add(name);
        return button;
    }

    [Fact]
    public void Paint_board_draws_with_the_radius_of_its_brush_and_copies_the_middle_of_the_drawing_to_an_image_in_another_colour()
    {
        var (red, white) = (new Color32(255, 0, 0), new Color32(255, 255, 255));
        // While the root is inactive, the children and fields can be prepared before the board
        // becomes active with them.
        root.GameObject.SetActive(false);
        var paper = MakeRect(root, 0, 0);
        paper.GameObject.Name = "PaintBoard";
        paper.GameObject.AddComponent<Image>();
        MakeRect(root, 40, 30).GameObject.Name = "Background";
        var shown = MakeRect(root, 40, 30).GameObject.AddComponent<Image>();
        var board = root.GameObject.AddComponent<PaintBoard>();
        (board.paintColor, board.showColor, board.showPic, board.brushSize) = (red, white, shown, 0);
        root.GameObject.SetActive(true);
        // The first layout sets the size of the board.
        paper.SizeDelta = new Vector2(60, 40);
        GameLoop.RunFrame(0.02);

        // With a brush size of 0 the line must leave no pixel.
        board.DrawLine(new Vector2(0, 20), new Vector2(59, 20));
        Assert.Equal(0, CountPainted(paper));
        board.brushSize = 4;
        // Both ends lie outside the board, which is 60 wide, so the stroke must be cut off at the
        // edges and still cross all 60 columns.
        board.DrawLine(new Vector2(-20, 20), new Vector2(100, 20));
        // Seven pixels high from edge to edge: a circle of radius 4 reaches 3 beyond its middle.
        Assert.InRange(CountPainted(paper), 60 * 6, 60 * 7);
        // The image of 40 x 30 is cut from the middle of 60 x 40, so it starts at (10, 5). Its row
        // 15 is row 20 of the board, where the line runs, and its row 25 is row 30, which is
        // empty.
        board.SetShowPic();
        Assert.Equal((40, 30), (shown.Sprite!.Texture.Width, shown.Sprite.Texture.Height));
        Assert.Equal((Color)white, ((Engine.Graphics.Texture2D)shown.Sprite.Texture).GetPixel(20, 15));
        Assert.Equal(0, ((Engine.Graphics.Texture2D)shown.Sprite.Texture).GetPixel(20, 25).A);

        string file = Path.Combine(Folders.Lasting, "MakeWish", "MakeWishPic.png");
        // Null stands for success. When the file can't be written, the method returns a value
        // instead of throwing.
        Assert.Null(board.GetPaintPicToPNG());
        File.Delete(file);
        // A folder of this name can't be replaced by the picture.
        Directory.CreateDirectory(file);
        Assert.NotNull(board.GetPaintPicToPNG());
        // If the folder stayed, the first save of the next run would fail.
        Directory.Delete(file);

        static int CountPainted(RectTransform paper)
        {
            // The frame comes first, so that the texture is read after the board has had a chance
            // to update it.
            GameLoop.RunFrame(0.02);
            var picture = (Engine.Graphics.Texture2D)paper.GetComponent<Image>()!.Sprite!.Texture;
            // One running number covers all pixels: at a width of 60, number 61 is the pixel (1,
            // 1).
            return Enumerable.Range(0, picture.Width * picture.Height).Count(at => picture.GetPixel(at % picture.Width, at / picture.Width).A > 0);
        }
    }

    [Fact]
    public void Closing_a_panel_with_a_reflective_floor_restores_the_background_of_the_previous_one()
    {
        var (first, second) = (AddPanel(), AddPanel());
        var (valley, forge) = (new Engine.Graphics.Texture2D(4, 4), new Engine.Graphics.Texture2D(4, 4));
        first.SetBackGround(1, 1, valley, null, null);
        // Without a texture, only the size changes.
        first.SetBackGround(1, 1, null, null, null);
        GameLoop.RunFrame(0.02);
        Assert.False(UIInverted.isSecondPanel);
        // The floor is at height 1, and the reflection plane slightly above it.
        Assert.Equal(new Vector3(0, 2.1f - 5, 3), first.reflectCamera!.Transform.Position);

        // A width of 0.75 is centred in the viewport, which leaves (1 - 0.75) / 2 = 0.125 on the
        // left.
        second.SetBackGround(0.75f, 1, forge, null, null);
        GameLoop.RunFrame(0.02);
        Assert.Equal((true, new Rect(0.125f, 0, 0.75f, 1)), (UIInverted.isSecondPanel, second.mainCamera!.Viewport));
        // While the second panel is open, the first one's camera shows the second one's background
        // too.
        Assert.Same(forge, first.mainCamera!.Sky!.GetTexture("_MainTex"));
        // DestroyNow takes effect at once, so the old background must be back without another
        // frame.
        EngineObject.DestroyNow(second.GameObject);
        Assert.Same(valley, first.mainCamera.Sky.GetTexture("_MainTex"));
        Assert.False(UIInverted.isSecondPanel);

        UIInverted AddPanel()
        {
            var panel = new GameObject("panel").AddComponent<UIInverted>();
            (panel.mainCamera, panel.reflectCamera, panel.waterPoint) = (AddCamera(panel), AddCamera(panel), new GameObject("water").Transform);
            panel.waterPoint.Position = new Vector3(0, 1, 0);
            return panel;
        }

        static Camera AddCamera(UIInverted panel)
        {
            var camera = new GameObject("camera").AddComponent<Camera>();
            camera.Transform.SetParent(panel.Transform);
            // Mirroring a height y at a plane of height h gives 2h - y. With the camera at 5 and
            // the plane at 1.05, the reflection camera belongs at 2.1 - 5 = -2.9, with x and z
            // unchanged.
            camera.Transform.Position = new Vector3(0, 5, 3);
            // A material of its own for each camera ensures that a texture seen in one sky wasn't
            // set through another.
            camera.Sky = new Engine.Graphics.Material(Engine.Graphics.Shader.Find("Engine/Lit"));
            return camera;
        }
    }

    [Fact]
    public void A_copy_of_a_grey_element_can_return_to_the_normal_colour()
    {
        root.GameObject.AddComponent<Image>().Color = Color.Red;
        var grey = root.GameObject.AddComponent<GameObjectGrayState>();
        grey.goColorList.Add(new GameObjectColor { go = root.GameObject });
        grey.ProcessChange();
        grey.SetGray(true);
        // The image is already grey when it is copied, so the copy can know red only from what the
        // component itself carries over.
        var copy = GameObject.Instantiate(root.GameObject);
        Assert.Equal(Color.Grey, copy.GetComponent<Image>()!.Color);
        copy.GetComponent<GameObjectGrayState>()!.SetGray(false);
        Assert.Equal(Color.Red, copy.GetComponent<Image>()!.Color);
    }

    [Fact]
    public void VerticalLayoutGroupPro_skips_children_whose_scale_is_zero_on_all_axes()
    {
        // Without control of the height the rows stay 20 high, so their centres lie at -10, -30
        // and -50.
        root.GameObject.AddComponent<VerticalLayoutGroupPro>().ControlHeight = false;
        var rows = Enumerable.Range(0, 3).Select(_ => MakeRect(root, 50, 20)).ToArray();
        Assert.Equal([-10f, -30, -50], FindRows());
        // The skipped row keeps its old position of -10, while the other two move up by one row.
        rows[0].LocalScale = Vector3.Zero;
        Assert.Equal([-10f, -10, -30], FindRows());
        // One axis that isn't zero is enough for the row to take up space again.
        rows[0].LocalScale = new Vector3(0, 0, 1);
        Assert.Equal([-10f, -30, -50], FindRows());

        float[] FindRows()
        {
            GameLoop.RunFrame(0.02);
            LayoutSystem.Run();
            return [.. rows.Select(static row => row.AnchoredPosition.Y)];
        }
    }

    private static RectTransform MakeRect(RectTransform? parent, float width, float height)
    {
        var rect = (RectTransform)new GameObject("rect", typeof(RectTransform)).Transform;
        rect.SetParent(parent, keepWorldPlacement: false);
        rect.SizeDelta = new Vector2(width, height);
        return rect;
    }
}
