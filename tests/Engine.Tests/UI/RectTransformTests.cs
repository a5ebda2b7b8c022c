/*
 * Checks how anchors, pivot and offsets turn into rectangles, local positions and world corners.
 * Parents are created at the origin with a centred pivot, so world and parent coordinates agree
 * and the expected numbers can be worked out by hand. Create is also the factory for the layout
 * tests.
 */
using Engine.UI;

namespace Engine.Tests.UI;

public sealed class RectTransformTests : IDisposable
{
    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void Anchors_pivot_and_offsets_position_a_rectangle_in_its_parent()
    {
        var parent = Create(null, new Vector2(400, 200));
        var child = Create(parent, default);
        child.Stretch(left: 10, bottom: 20, right: 30, top: 40);

        Assert.Equal(new Vector2(360, 140), child.Rect.Size);
        // The child spans x from -190 to 170 and y from -80 to 60 in the parent, so its centre is
        // at (-10, -10).
        Assert.Equal(new Vector3(-10, -10, 0), child.LocalPosition);
        parent.SizeDelta = new Vector2(600, 200);
        Assert.Equal(new Vector2(560, 140), child.Rect.Size);

        child.SetInsetFromParentEdge(RectEdge.Top, 5, 50);
        child.SetInsetFromParentEdge(RectEdge.Right, 7, 60);
        Span<Vector3> corners = stackalloc Vector3[4];
        child.GetWorldCorners(corners);
        // The right edge is at 300 - 7 = 293 and the top at 100 - 5 = 95. Corners run from bottom
        // left by way of top left to bottom right.
        Assert.Equal([new(233, 45, 0), new(233, 95, 0), new(293, 95, 0), new(293, 45, 0)], corners.ToArray());
    }

    [Fact]
    public void Setting_the_local_position_adjusts_the_offset_from_the_anchors()
    {
        var parent = Create(null, new Vector2(400, 200));
        var child = Create(parent, new Vector2(50));
        child.AnchorMin = child.AnchorMax = new Vector2(0, 1);
        child.LocalPosition = new Vector3(12, 34, 5);

        // The anchor is the parent's top left corner at (-200, 100), so the offset is 12 + 200 and
        // 34 - 100.
        Assert.Equal(new Vector2(212, -66), child.AnchoredPosition);
        Assert.Equal(new Vector3(12, 34, 5), child.LocalPosition);
        child.SetParent(null);
        Assert.Equal(new Vector3(12, 34, 5), child.Position);
    }

    internal static RectTransform Create(RectTransform? parent, Vector2 size)
    {
        var rect = (RectTransform)new GameObject("Rect", typeof(RectTransform)).Transform;
        rect.SetParent(parent, keepWorldPlacement: false);
        rect.SizeDelta = size;
        return rect;
    }
}
