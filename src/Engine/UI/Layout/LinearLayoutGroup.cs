/*
 * Sizes and places children on one axis at a time, 0 being horizontal and 1 vertical. The row and
 * column classes only choose on which axis the children are stacked. The calculating pass stores
 * the combined sizes with SetLayoutSizes, and placing on the stacked axis reads them back, so it
 * must come second. Both passes take child sizes from GetChildSizes, so that they agree.
 */
namespace Engine.UI.Layout;

/// <summary>Base class of rows and columns.</summary>
[Exposed]
public abstract class LinearLayoutGroup : LayoutGroup
{
    [Exposed, Stored] public float Spacing { get; set => Change(ref field, value); }

    /// <summary>Whether the group sets the width of its children.</summary>
    [Exposed, Stored] public bool ControlWidth { get; set => Change(ref field, value); } = true;

    [Exposed, Stored] public bool ControlHeight { get; set => Change(ref field, value); } = true;

    /// <summary>Whether children without a flexible width also get a part of the remaining width.</summary>
    [Exposed, Stored] public bool ExpandWidth { get; set => Change(ref field, value); }

    [Exposed, Stored] public bool ExpandHeight { get; set => Change(ref field, value); }

    /// <summary>Calculates the size that the children need along one axis.</summary>
    /// <param name="stacked">Whether the children follow one another along this axis.</param>
    protected void CalculateAlong(int axis, bool stacked)
    {
        float padding = axis == 0 ? Padding.Across : Padding.Upright;
        var total = new LayoutSizes(0, 0, 0);
        foreach (var child in LaidOut)
        {
            var sizes = GetChildSizes(child, axis);
            total = stacked
                ? new(total.Min + sizes.Min + Spacing, total.Preferred + sizes.Preferred + Spacing, total.Flexible + sizes.Flexible)
                : new(MathF.Max(total.Min, sizes.Min), MathF.Max(total.Preferred, sizes.Preferred), MathF.Max(total.Flexible, sizes.Flexible));
        }

        // The loop adds a gap after each child, one too many: three children with a Spacing of 10
        // add 30 instead of 20. An empty group has none to take back.
        float lastGap = stacked && LaidOut.Count > 0 ? Spacing : 0;
        SetLayoutSizes(axis, total.Min - lastGap + padding, total.Preferred - lastGap + padding, total.Flexible);
    }

    /// <summary>
    /// Pass the same value of stacked as to CalculateAlong for this axis, because PlaceStacked
    /// relies on totals that were summed.
    /// </summary>
    protected void PlaceAlong(int axis, bool stacked)
    {
        if (stacked) PlaceStacked(axis);
        else PlaceBeside(axis);
    }

    private void PlaceStacked(int axis)
    {
        var total = GetLayoutSizes(axis);
        float size = RectTransform.Rect.Size[axis];
        float left = size - total.Preferred;
        // Flexible children fill the whole size if space is left over. Otherwise the block shrinks
        // with the group only down to its minimum, beyond which the children overflow.
        float taken = total.Flexible > 0 && left > 0 ? size : MathF.Max(total.Min, MathF.Min(size, total.Preferred));
        float position = GetStart(axis, taken - Inner(axis));
        // If there isn't enough space, all children shrink proportionally, down to their minimum sizes.
        float squeeze = total.Min == total.Preferred ? 1 : Math.Clamp((size - total.Min) / (total.Preferred - total.Min), 0, 1);
        // The space per unit of flexibility: 60 left over for children with 1 and 2 gives them 20
        // and 40. In that case squeeze is 1, so they grow from their preferred sizes.
        float share = total.Flexible > 0 && left > 0 ? left / total.Flexible : 0;
        foreach (var child in LaidOut)
        {
            var sizes = GetChildSizes(child, axis);
            float length = sizes.Min + ((sizes.Preferred - sizes.Min) * squeeze) + (sizes.Flexible * share);
            PlaceIn(child, axis, position, length);
            position += length + Spacing;
        }
    }

    private void PlaceBeside(int axis)
    {
        float room = RectTransform.Rect.Size[axis] - Inner(axis);
        foreach (var child in LaidOut)
        {
            var sizes = GetChildSizes(child, axis);
            // With a room of 80, a minimum of 20 and a preferred size of 50, a child gets 50, or
            // 80 if flexible. The inner Max is needed because Math.Clamp throws if the upper bound
            // is below the lower.
            float length = Math.Clamp(room, sizes.Min, sizes.Flexible > 0 ? MathF.Max(room, sizes.Min) : sizes.Preferred);
            PlaceIn(child, axis, GetStart(axis, length), length);
        }
    }

    private void PlaceIn(RectTransform child, int axis, float position, float length)
    {
        // A child that isn't controlled keeps its size and is aligned within its slot: at a
        // fraction of 0.5, a length of 40 in a slot of 100 starts 30 further in.
        if (Controls(axis)) PlaceChild(child, axis, position, length);
        else PlaceChild(child, axis, position + ((length - child.Rect.Size[axis]) * ChildAlignment.GetLeadingFraction()[axis]));
    }

    private LayoutSizes GetChildSizes(RectTransform child, int axis)
    {
        var sizes = Controls(axis) ? LayoutSystem.GetSizes(child, axis) : new LayoutSizes(child.Rect.Size[axis], child.Rect.Size[axis], 0);
        // Expanding guarantees a flexibility of at least 1; a child with more keeps its larger
        // share.
        return (axis == 0 ? ExpandWidth : ExpandHeight) ? sizes with { Flexible = MathF.Max(sizes.Flexible, 1) } : sizes;
    }

    private bool Controls(int axis) => axis == 0 ? ControlWidth : ControlHeight;

    private float Inner(int axis) => axis == 0 ? Padding.Across : Padding.Upright;
}

/// <summary>Arranges its children in a row, from left to right.</summary>
[Exposed]
public class HorizontalLayoutGroup : LinearLayoutGroup
{
    public override void CalculateHorizontalInput()
    {
        base.CalculateHorizontalInput();
        CalculateAlong(0, stacked: true);
    }

    /// <summary>
    /// Heights aren't added up: the row needs that of its tallest child, plus padding.
    /// </summary>
    public override void CalculateVerticalInput() => CalculateAlong(1, stacked: false);

    public override void SetHorizontal() => PlaceAlong(0, stacked: true);

    public override void SetVertical() => PlaceAlong(1, stacked: false);
}

/// <summary>Arranges its children in a column, from top to bottom.</summary>
[Exposed]
public class VerticalLayoutGroup : LinearLayoutGroup
{
    public override void CalculateHorizontalInput()
    {
        base.CalculateHorizontalInput();
        CalculateAlong(0, stacked: false);
    }

    public override void CalculateVerticalInput() => CalculateAlong(1, stacked: true);

    public override void SetHorizontal() => PlaceAlong(0, stacked: false);

    public override void SetVertical() => PlaceAlong(1, stacked: true);
}
