/*
 * Checks helpers for interface code: placing elements, copying them, converting world positions,
 * validating typed text and building strings. Each test creates the few objects it needs, calls
 * the helper directly and compares the result with worked numbers or text. No frame is run, so
 * results must be ready as soon as a call returns. The objects live in scenes outside the test
 * instance, hence Dispose destroys them after each case.
 */
using Engine.Rendering;
using Engine.UI;
using KX.Game;
using KX.Manager;
using KX.Utility;

namespace Client.Tests.UI;

public sealed class InterfaceTests : IDisposable
{
    private readonly RectTransform parent = MakeRect(null, 200, 100);

    public void Dispose() => Scenes.DestroyAll();

    /// <summary>
    /// Positions are measured from the centre of the 200 x 100 parent, whose edges lie at 100 and
    /// 50, and the offset of (5, 5) is added to the anchor. Left gives -100 + 5 = -95, and Bottom
    /// gives -50 + 5 = -45. An undefined anchor leaves the element where it was.
    /// </summary>
    [Theory]
    [InlineData(AnchorType.Center, 5, 5)]
    [InlineData(AnchorType.Left, -95, 5)]
    [InlineData(AnchorType.RightTop, 105, 55)]
    [InlineData(AnchorType.Bottom, 5, -45)]
    [InlineData((AnchorType)9, 0, 0)]
    public void Element_is_anchored_to_an_edge_or_corner_and_keeps_its_size(AnchorType anchor, float x, float y)
    {
        var thing = MakeRect(parent, 20, 10);
        PUtil.SetAnchorPosition(thing.GameObject, anchor, new Vector2(5, 5));
        Assert.Equal(new Vector3(x, y, 0), thing.LocalPosition);
        thing.GetRectSize(out float width, out float height);
        Assert.Equal((20, 10), (width, height));
    }

    [Fact]
    public void Copy_of_an_interface_element_keeps_its_position_and_scale()
    {
        var panel = new GameObject("panel", new RectTransform { LocalScale = new Vector3(0.01f) }).Transform;
        var row = new GameObject("row", new RectTransform { AnchorMin = Vector2.Zero, AnchoredPosition = new Vector2(30, 40) }).Transform;
        row.SetParent(panel, keepWorldPlacement: false);
        var copy = InterfacePool.Copy(row.GameObject)!.Transform;
        // The copy needs the same parent with its scale of 0.01, and must be attached without
        // keeping its world placement, or the local values couldn't be compared.
        copy.SetParent(panel, keepWorldPlacement: false);
        Assert.Equal((row.LocalPosition, row.LocalScale), (copy.LocalPosition, copy.LocalScale));
    }

    [Fact]
    public void Item_quantity_stays_between_one_and_the_maximum()
    {
        var field = new GameObject("field", typeof(RectTransform)).AddComponent<UIItemSplitField>();
        // The leading zero and the letter are refused, which leaves "2".
        Type("0a2");
        Assert.Equal("2", field.Text);
        // A 5 after the 2 would make 25, and the maximum here is 20.
        Type("5");
        Assert.Equal("20", field.Text);
        field.Add();
        Assert.Equal("20", field.Text);
        field.Text = "1";
        field.Minus();
        Assert.Equal("1", field.Text);
        // Inserted before the existing digit, it would make 21.
        Type("2", at: 0);
        Assert.Equal("20", field.Text);

        // Imitates typing: each key is offered to the validator together with the current text,
        // where '\0' means refused. Without a position the key goes to the end, which is worked
        // out anew for each key as the text grows.
        void Type(string keys, int? at = null)
        {
            foreach (char key in keys)
                if (field.ValidateInput!(field.Text, at ?? field.Text.Length, key) is var accepted and not '\0') field.Text = field.Text.Insert(at ?? field.Text.Length, $"{accepted}");
        }
    }

    [Fact]
    public void Input_field_rejects_typed_emoji()
    {
        var field = new GameObject("field", typeof(RectTransform)).AddComponent<UIInputField>();
        // Existing text isn't validated.
        field.Text = "😀✅";
        // Select walks through UTF-16 units, so 😀 arrives as two surrogates that must both be
        // refused, whereas ✅ is a single unit.
        Assert.Equal("é节", string.Concat("é✅😀节".Select(key => field.ValidateInput!(field.Text, 0, key)).Where(static key => key != '\0')));
    }

    [Fact]
    public void A_world_position_is_converted_to_the_position_where_an_interface_object_covers_it()
    {
        var world = new GameObject("world").AddComponent<Camera>();
        var flat = new GameObject("flat").AddComponent<Camera>();
        (world.Aspect, flat.Aspect, flat.IsOrthographic) = (1, 1, true);
        flat.Transform.Position = new Vector3(100, 0, 0);

        // The point lies straight ahead of the world camera, so it must land in the middle of the
        // flat camera's view, at x = 100. X is divided by W because the result is homogeneous.
        var point = PUtil.WorldToUI(new Vector3(0, 0, 50), world, flat);
        Assert.Equal(100, point.X / point.W, 0.01f);
    }

    [Fact]
    public void A_world_position_is_visible_only_in_front_of_the_camera()
    {
        var world = new GameObject("world").AddComponent<Camera>();
        world.Aspect = 1;
        Assert.True(PUtil.InVisualField(new Vector3(0, 0, 50), world));
        Assert.False(PUtil.InVisualField(new Vector3(0, 0, -50), world));
        // Without a camera nothing counts as visible, and the call must not throw.
        Assert.False(PUtil.InVisualFieldNOGC(0, 0, 50, null));
    }

    /// <summary>
    /// The smallest integer has no positive counterpart, so merely negating a negative number
    /// before writing its digits would overflow.
    /// </summary>
    [Theory]
    [InlineData(-305)]
    [InlineData(0)]
    [InlineData(int.MinValue)]
    public void Reused_string_buffer_appends_any_integer_as_text(int number)
    {
        var text = new SpeedString(20);
        text.Append("old");
        text.Clear();
        text.Append(number);
        // Text after the number shows that the buffer's length is still right once the digits are
        // written.
        text.Append("s");
        Assert.Equal($"{number}s", text.string_builder.ToString());
    }

    private static RectTransform MakeRect(RectTransform? parent, float width, float height)
    {
        var rect = (RectTransform)new GameObject("rect", typeof(RectTransform)).Transform;
        rect.SetParent(parent, keepWorldPlacement: false);
        rect.SizeDelta = new Vector2(width, height);
        return rect;
    }
}
