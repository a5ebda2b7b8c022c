/*
 * Builds small canvases, draws them and compares single pixels with the expected colors. The
 * constructor makes one root canvas, and Add and Place put colored rectangles on it, measured from
 * the corner of the parent where the anchors are zero. Draw then runs the registry's update,
 * refresh and drawing steps and reads the screen back. Canvases in the world are seen through a
 * camera, so their tests call the first two steps themselves and take the picture with DrawFrame.
 * Where pixels can't show the result, tests look at batch counts, hits, scale factors or logged
 * errors.
 */
using Engine.Graphics;
using Engine.Rendering;
using Engine.Tests.Graphics;
using Engine.UI;

namespace Engine.Tests.UI;

/// <summary>Draws small canvases over the window and checks pixels.</summary>
public sealed class CanvasTests : GraphicsTest
{
    private static readonly Color red = new(0.8f, 0.2f, 0.1f), blue = new(0.1f, 0.3f, 0.9f);

    private readonly RectTransform canvas;

    public CanvasTests()
    {
        canvas = (RectTransform)new GameObject("Canvas", typeof(RectTransform), typeof(Canvas)).Transform;
    }

    [Fact]
    public void Elements_are_drawn_in_hierarchy_order_with_mask_clipping_and_group_opacity()
    {
        Add(canvas, red, new Rect(0, 0, 64, 64));
        var mask = RectTransformTests.Create(canvas, default);
        Place(mask, new Rect(16, 16, 16, 32));
        mask.GameObject.AddComponent<Mask>();
        // The blue image is 48 wide, but the mask leaves only x from 16 to 32 of it, and its
        // height covers y from 16 to 32. So (24, 24) is blue, while (40, 24) is cut off by the
        // mask and (24, 40) lies above the image.
        var cut = Add(mask, blue, new Rect(0, 0, 48, 16));
        var picture = Draw();
        AssertColor(red, picture, 8, 24);
        AssertColor(blue, picture, 24, 24);
        AssertColor(red, picture, 40, 24);
        AssertColor(red, picture, 24, 40);

        // The image now covers y from 32 to 48, which is still inside the mask, so the two checked
        // pixels swap their colors.
        cut.AnchoredPosition += new Vector2(0, 16);
        picture = Draw();
        AssertColor(red, picture, 24, 24);
        AssertColor(blue, picture, 24, 40);
        cut.GameObject.AddComponent<CanvasGroup>().Alpha = 0.5f;
        picture = Draw();
        AssertColor(Color.Lerp(red, blue, 0.5f), picture, 24, 40);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_nested_canvas_that_overrides_sorting_is_drawn_by_its_sorting_order()
    {
        var front = Add(canvas, red, new Rect(0, 0, 64, 64));
        // Without its own sorting, red would be covered by blue, which comes later in the
        // hierarchy. Order 1 lifts it above the root canvas, and -1 puts it below.
        front.GameObject.AddComponent<Canvas>().OverrideSorting = true;
        Add(canvas, blue, new Rect(0, 0, 64, 64));
        front.GetComponent<Canvas>()!.SortingOrder = 1;
        AssertColor(red, Draw(), 32, 32);
        front.GetComponent<Canvas>()!.SortingOrder = -1;
        AssertColor(blue, Draw(), 32, 32);
        // One batch for each of the two canvases: changing the order must not leave additional
        // batches behind.
        Assert.Equal(2, CanvasRegistry.Canvases.Sum(shown => shown.Content.Mesh.BatchCount));
    }

    [Fact]
    public void A_canvas_group_also_applies_to_nested_canvases_that_override_sorting()
    {
        Add(canvas, red, new Rect(0, 0, 64, 64));
        var panel = RectTransformTests.Create(canvas, default);
        Place(panel, new Rect(0, 0, 64, 64));
        var nested = Add(panel, blue, new Rect(0, 0, 64, 64));
        nested.GameObject.AddComponent<Canvas>().OverrideSorting = true;
        // The group sits on the parent of the nested canvas, so its opacity and its raycast
        // setting have to pass through a canvas that is sorted on its own.
        var group = panel.GameObject.AddComponent<CanvasGroup>();
        group.Alpha = 0.5f;
        AssertColor(Color.Lerp(red, blue, 0.5f), Draw(), 32, 32);
        Assert.Equal(nested, FindHits()[0].RectTransform);
        // The red image may still be hit, so the check is that the nested one is missing, not that
        // the list is empty.
        group.BlocksRaycasts = false;
        Assert.DoesNotContain(nested, FindHits().Select(static hit => hit.RectTransform));

        static List<Graphic> FindHits()
        {
            var hits = new List<Graphic>();
            CanvasRegistry.FindHits(new Vector2(32, 32), hits);
            return hits;
        }
    }

    [Fact]
    public void A_nested_canvas_has_the_scale_factor_of_its_root()
    {
        var scaler = canvas.GameObject.AddComponent<CanvasScaler>();
        (scaler.Mode, scaler.Factor) = (ScaleMode.Constant, 2);
        var nested = RectTransformTests.Create(canvas, default).GameObject.AddComponent<Canvas>();
        // Nothing sets a factor on the nested canvas itself; the update has to hand the 2 down
        // from the root.
        CanvasRegistry.Update();
        Assert.Equal(2, nested.ScaleFactor);
    }

    [Fact]
    public void A_canvas_keeps_its_rotation_if_its_tilted_camera_is_its_child()
    {
        var eye = new GameObject("Eye").AddComponent<Camera>();
        eye.Transform.SetParent(canvas);
        // If the canvas turned to match its camera, the camera would turn along as its child and
        // be tilted by another 0.3 radians, so the canvas could never catch up.
        eye.Transform.LocalRotation = Quaternion.CreateFromYawPitchRoll(0, 0, 0.3f);
        var (shown, rotation) = (canvas.GetComponent<Canvas>()!, canvas.Rotation);
        (shown.Mode, shown.Camera) = (CanvasMode.Camera, eye);
        // A second call shows whether the rotation adds up from one fit to the next.
        for (int i = 0; i < 2; i++) shown.FitToScreen();
        Assert.Equal(rotation, canvas.Rotation);
    }

    [Fact]
    public void An_orthographic_camera_shows_a_canvas_in_the_world_at_the_same_scale_at_any_distance()
    {
        var camera = new GameObject("Eye").AddComponent<Camera>();
        (camera.IsOrthographic, camera.OrthographicSize, camera.Near) = (true, 5, 2);
        // An orthographic size of 5 is half the visible height, so 10 units fill the picture: with
        // a height of 640 pixels, a unit is 64 pixels. Distance has no influence, and both
        // distances lie beyond the near plane at 2.
        var scale = new CanvasScreenScale(camera);
        foreach (float distance in (ReadOnlySpan<float>)[3, 50])
            Assert.Equal(camera.PixelRect.Height / 10, scale.GetScale(Matrix4x4.CreateTranslation(0, 0, distance)), 0.001f);
    }

    [Fact]
    public void Of_two_canvases_in_the_world_the_nearer_one_is_drawn_on_top_and_hit_first()
    {
        var eye = new GameObject("Eye").AddComponent<Camera>();
        // The nearer sign is created first, so drawing in the order of creation would wrongly put
        // blue on top.
        var near = AddInWorld(red, 9);
        AddInWorld(blue, 11);
        CanvasRegistry.Update();
        CanvasRegistry.Refresh();
        AssertColor(red, DrawFrame(), 32, 32);
        var hits = new List<Graphic>();
        CanvasRegistry.FindHits(new Vector2(32, 32), hits);
        Assert.Equal(near, hits[0].RectTransform);

        // Makes a sign of 4 by 4 units, straight ahead of the camera at the origin. The camera is
        // assigned explicitly, together with the world mode.
        RectTransform AddInWorld(Color color, float distance)
        {
            var rect = (RectTransform)new GameObject("Sign", typeof(RectTransform), typeof(Canvas), typeof(Box)).Transform;
            var sign = rect.GetComponent<Canvas>()!;
            (sign.Mode, sign.Camera) = (CanvasMode.World, eye);
            rect.GetComponent<Box>()!.Color = color;
            (rect.SizeDelta, rect.Position) = (new Vector2(4), new Vector3(0, 0, distance));
            return rect;
        }
    }

    [Fact]
    public void Elements_far_from_the_pivot_of_a_scaled_down_canvas_in_the_world_are_drawn()
    {
        new GameObject("Eye").AddComponent<Camera>().Transform.Position = new Vector3(300, 0, 200);
        canvas.GetComponent<Canvas>()!.Mode = CanvasMode.World;
        // At this scale the plate of 4000 units is 4 units wide in the world, but 300 world units
        // aside are 300,000 units in the canvas's own space. Culling has to cope with such large
        // local coordinates.
        canvas.LocalScale = new Vector3(0.001f);
        var plate = Add(canvas, red, new Rect(0, 0, 4000, 4000));
        // Place has set the pivot to a corner. With the pivot in the middle, the position below
        // centers the plate 5 units in front of the camera.
        plate.Pivot = new Vector2(0.5f);
        plate.Position = new Vector3(300, 0, 205);
        CanvasRegistry.Update();
        CanvasRegistry.Refresh();
        AssertColor(red, DrawFrame(), 32, 32);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Elements_outside_the_window_are_culled_until_they_enter_it(bool onCanvasOfItsOwn)
    {
        Add(canvas, blue, new Rect(0, 0, 64, 64));
        var group = RectTransformTests.Create(canvas, default);
        // The element starts at x from 100 to 132, to the right of the checked picture. Moving its
        // group by 80 brings it to x from 20 to 52, so pixel 40 turns red while pixel 10 stays
        // blue.
        Place(group, new Rect(100, 0, 64, 64));
        if (onCanvasOfItsOwn) group.GameObject.AddComponent<Canvas>().OverrideSorting = true;
        var element = Add(group, red, new Rect(0, 0, 32, 64));
        AssertColor(blue, Draw(), 40, 32);
        // The pixel alone would be blue without culling, too, so the flag is checked as well.
        Assert.True(element.GetComponent<Graphic>()!.Drawn.IsHidden);
        // Only the parent moves here, so the element has to notice that its place on the screen
        // changed through its group.
        group.AnchoredPosition -= new Vector2(80, 0);
        var picture = Draw();
        AssertColor(red, picture, 40, 32);
        AssertColor(blue, picture, 10, 32);
    }

    [Fact]
    public void Images_with_up_to_eight_textures_share_a_draw_call()
    {
        // Nine strips, each 7 pixels wide with a texture of its own: eight fit into the first
        // batch, and the ninth needs a second one. The colors prove that every strip still samples
        // its own texture.
        for (int i = 0; i < 9; i++)
        {
            var texture = new Texture2D(1, 1);
            texture.SetPixels([new Color32((byte)(i * 28), 100, 50)]);
            var rect = RectTransformTests.Create(canvas, default);
            Place(rect, new Rect(i * 7, 0, 7, 64));
            rect.GameObject.AddComponent<RawImage>().Texture = texture;
        }

        var picture = Draw();
        for (int i = 0; i < 9; i++) AssertColor(new Color32((byte)(i * 28), 100, 50), picture, (i * 7) + 3, 32);
        Assert.Equal(2, canvas.GetComponent<Canvas>()!.Content.Mesh.BatchCount);
    }

    [Fact]
    public void A_label_draws_outlined_glyphs_with_a_gap_for_an_inline_image()
    {
        Add(canvas, Color.Black, new Rect(0, 0, 64, 64));
        var rect = RectTransformTests.Create(canvas, default);
        Place(rect, new Rect(0, 0, 64, 64));
        var label = rect.GameObject.AddComponent<Label>();
        (label.Text, label.FontSize, label.OutlineWidth, label.OutlineColor) = ("I<quad size=20 width=1 />I", 40, 3, red);
        var picture = Draw();

        var row = Enumerable.Range(0, 64).Select(x => picture.GetPixel(x, 40)).ToArray();
        // The first bright pixel in the row is the left edge of the first letter. Two pixels
        // before it lies the outline, which is 3 wide.
        int white = Array.FindIndex(row, pixel => pixel.G > 0.9f);
        Assert.True(white > 0);
        AssertColor(red, picture, white - 2, 40, 0.1f);
        // The search skips 8 pixels to get past the first letter's stroke. The distance to the
        // second letter includes the image's gap, so it would be much smaller if no room were left
        // for the image.
        int second = Array.FindIndex(row, white + 8, pixel => pixel.G > 0.9f);
        Assert.InRange(second - white, 28, 34);
    }

    /// <summary>Culling must consider that text can be much longer than the rectangle of its label, as in a scrolled input field.</summary>
    [Fact]
    public void A_label_outside_its_mask_is_drawn_if_its_text_extends_into_the_mask()
    {
        Add(canvas, Color.Black, new Rect(0, 0, 64, 64));
        var mask = RectTransformTests.Create(canvas, default);
        Place(mask, new Rect(0, 0, 32, 64));
        mask.GameObject.AddComponent<Mask>();
        var line = RectTransformTests.Create(mask, default);
        // The rectangle ends at -168, far left of the mask, which begins at 0. Only the unwrapped
        // line of 100 letters reaches into it, so culling by the rectangle would lose visible
        // text.
        Place(line, new Rect(-200, 0, 32, 64));
        var label = line.GameObject.AddComponent<Label>();
        (label.Wrap, label.FontSize, label.Text) = (false, 40, new string('I', 100));

        var picture = Draw();
        Assert.Contains(Enumerable.Range(0, 32), x => picture.GetPixel(x, 40).G > 0.9f);
    }

    [Fact]
    public void An_exception_in_BuildMesh_is_logged_and_other_elements_are_still_drawn()
    {
        // The failing element comes first in the hierarchy, so an exception that stopped the
        // drawing would also lose the blue image after it.
        var failing = RectTransformTests.Create(canvas, new Vector2(64));
        failing.GameObject.AddComponent<Failing>().Name = "broken badge";
        Add(canvas, blue, new Rect(0, 0, 64, 64));
        AssertColor(blue, Draw(), 32, 32);
        Assert.Contains("broken badge", Assert.Single(Errors));
    }

    private sealed class Failing : Graphic
    {
        protected override void BuildMesh(UIMesh mesh) => throw new InvalidOperationException("on purpose");
    }

    /// <summary>
    /// Brings the canvases up to date before drawing them, and reads the screen last because the
    /// picture is a copy of what has been drawn by then. Each call returns a new texture.
    /// </summary>
    private static Texture2D Draw()
    {
        CanvasRegistry.Update();
        CanvasRegistry.Refresh();
        CanvasRegistry.DrawOverScreen();
        var picture = new Texture2D(Size, Size);
        picture.ReadFromScreen();
        return picture;
    }

    private static RectTransform Add(RectTransform parent, Color color, Rect place)
    {
        var rect = RectTransformTests.Create(parent, default);
        Place(rect, place);
        rect.GameObject.AddComponent<Image>().Color = color;
        return rect;
    }

    /// <summary>
    /// With both anchors and the pivot at zero, the anchored position is the rectangle's lowest
    /// corner and the size delta is its full size. For example, (16, 16, 16, 32) covers x from 16
    /// to 32 and y from 16 to 48 of the parent.
    /// </summary>
    private static void Place(RectTransform rect, Rect place)
    {
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = Vector2.Zero;
        (rect.AnchoredPosition, rect.SizeDelta) = (place.Min, place.Size);
    }
}
