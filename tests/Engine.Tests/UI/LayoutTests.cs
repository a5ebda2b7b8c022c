/*
 * Runs the layout system on small hierarchies and compares the resulting rectangles with sums
 * worked out by hand. Each test builds its tree with RectTransformTests.Create or Add, calls
 * LayoutSystem.Run and then reads sizes or positions. Changes made after a run show up only after
 * the next one, so the tests run the layout again before each further check. Dispose clears the
 * scenes, so nothing carries over to the next test.
 */
using Engine.UI;
using Engine.UI.Layout;

namespace Engine.Tests.UI;

public sealed class LayoutTests : IDisposable
{
    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void A_horizontal_layout_distributes_its_width_by_the_preferred_and_flexible_widths_of_active_children()
    {
        var row = RectTransformTests.Create(null, new Vector2(300, 50));
        var group = row.GameObject.AddComponent<HorizontalLayoutGroup>();
        group.Spacing = 10;
        group.Padding = new Insets(20, 5);
        var first = Add(row, preferred: 40);
        var middle = Add(row, preferred: 30, flexible: 1);
        var last = Add(row, preferred: 50);
        LayoutSystem.Run();
        // Of 300, padding takes 40 and two gaps take 20, which leaves 240. The preferred widths
        // need 120, and the spare 120 goes to the middle child, the one with a flexible width: 30
        // + 120 = 150.
        Assert.Equal([(-130f, 40f), (-80f, 150f), (80f, 50f)], Spans(first, middle, last));

        first.GameObject.SetActive(false);
        LayoutSystem.Run();
        // The inactive child gives up its width and its gap: 260 - 10 - 80 leaves 170 to spare, so
        // the middle child gets 200.
        Assert.Equal([(-130f, 200f), (80f, 50f)], Spans(middle, last));

        row.SizeDelta = new Vector2(200, 50);
        LayoutSystem.Run();
        Assert.Equal([(-80f, 100f), (30f, 50f)], Spans(middle, last));

        // If there isn't enough space, the children shrink, and the alignment has no effect.
        row.SizeDelta = new Vector2(90, 50);
        group.ChildAlignment = Alignment.MiddleCenter;
        LayoutSystem.Run();
        // Only 90 - 40 - 10 = 40 remains for a preferred 80, so each child gets half of what it
        // prefers: 15 and 25.
        Assert.Equal([(-25f, 15f), (0f, 25f)], Spans(middle, last));
    }

    [Fact]
    public void A_column_with_a_size_fitter_grows_with_the_content_of_a_nested_group()
    {
        var column = RectTransformTests.Create(null, new Vector2(100, 0));
        column.GameObject.AddComponent<VerticalLayoutGroup>().Spacing = 4;
        column.GameObject.AddComponent<SizeFitter>().Vertical = SizeFit.Preferred;
        var inner = RectTransformTests.Create(column, default);
        inner.GameObject.AddComponent<VerticalLayoutGroup>().Padding = new Insets(8);
        var leaf = Add(inner, preferred: 20);
        Add(column, preferred: 10);
        LayoutSystem.Run();
        // The column starts with height 0, so the whole height comes from the fitter: the leaf,
        // the inner padding of 8 above and below, the gap and the second child. The inner group
        // has no fitter and passes its preferred height upwards.
        Assert.Equal(20 + 16 + 4 + 10, column.Rect.Height);

        leaf.GetComponent<LayoutElement>()!.PreferredHeight = 50;
        LayoutSystem.Run();
        Assert.Equal(50 + 16 + 4 + 10, column.Rect.Height);
    }

    [Fact]
    public void The_incomplete_last_row_of_a_centred_grid_is_left_aligned()
    {
        var rect = RectTransformTests.Create(null, new Vector2(250, 300));
        var grid = rect.GameObject.AddComponent<GridLayoutGroup>();
        grid.CellSize = new Vector2(70, 40);
        grid.Spacing = new Vector2(10, 5);
        grid.ChildAlignment = Alignment.UpperCenter;
        var cells = Enumerable.Range(0, 5).Select(_ => RectTransformTests.Create(rect, default)).ToArray();
        LayoutSystem.Run();
        // Three columns fit, as 3 * 70 + 2 * 10 = 230 is within 250 and a fourth would need 310.
        // The block of 230 is centred, so the first cell's centre is at -115 + 35 = -80, and the
        // second row starts there too.
        Assert.Equal([new(-80, 130), new(0, 130), new(80, 130), new(-80, 85), new(0, 85)], cells.Select(cell => new Vector2(cell.LocalPosition.X, cell.LocalPosition.Y)));
    }

    [Fact]
    public void A_grid_with_a_horizontal_spacing_of_minus_the_cell_width_has_the_height_of_one_row()
    {
        var rect = RectTransformTests.Create(null, new Vector2(250, 300));
        var grid = rect.GameObject.AddComponent<GridLayoutGroup>();
        (grid.CellSize, grid.Spacing) = (new Vector2(70, 40), new Vector2(-70, 0));
        for (int i = 0; i < 5; i++) RectTransformTests.Create(rect, default);
        LayoutSystem.Run();
        // Each further column advances by 70 - 70 = 0, so all five cells fit in one row. One cell
        // per row would give 200 instead.
        Assert.Equal(40, grid.PreferredHeight);
    }

    private static RectTransform Add(RectTransform parent, float preferred, float flexible = -1)
    {
        var rect = RectTransformTests.Create(parent, default);
        var element = rect.GameObject.AddComponent<LayoutElement>();
        element.PreferredWidth = element.PreferredHeight = preferred;
        element.FlexibleWidth = flexible;
        return rect;
    }

    /// <summary>
    /// Adding Rect.X, the left edge relative to the pivot, to the local position gives the left
    /// edge in the parent's space, whatever the pivot.
    /// </summary>
    private static (float Left, float Width)[] Spans(params RectTransform[] rects) =>
        [.. rects.Select(rect => (rect.LocalPosition.X + rect.Rect.X, rect.Rect.Width))];
}
