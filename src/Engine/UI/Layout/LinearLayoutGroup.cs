namespace Engine.UI.Layout;

/// <summary>Places its children one after the other, in a row or a column.</summary>
[Exposed]
public abstract class LinearLayoutGroup : LayoutGroup
{
    [Exposed, Stored] public float Spacing { get; set => Change(ref field, value); }

    /// <summary>Whether the group decides how wide its children are.</summary>
    [Exposed, Stored] public bool ControlWidth { get; set => Change(ref field, value); } = true;

    [Exposed, Stored] public bool ControlHeight { get; set => Change(ref field, value); } = true;

    /// <summary>Whether every child takes a share of the room that is left, also one that didn't ask for it.</summary>
    [Exposed, Stored] public bool ExpandWidth { get; set => Change(ref field, value); }

    [Exposed, Stored] public bool ExpandHeight { get; set => Change(ref field, value); }

    /// <summary>Works out what the children need along one axis, side by side or one behind the other.</summary>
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

        float lastGap = stacked && LaidOut.Count > 0 ? Spacing : 0;
        SetLayoutSizes(axis, total.Min - lastGap + padding, total.Preferred - lastGap + padding, total.Flexible);
    }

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
        float taken = total.Flexible > 0 && left > 0 ? size : MathF.Max(total.Min, MathF.Min(size, total.Preferred));
        float position = GetStart(axis, taken - Inner(axis));
        // Too little room takes from all children alike, down to what they need at least.
        float squeeze = total.Min == total.Preferred ? 1 : Math.Clamp((size - total.Min) / (total.Preferred - total.Min), 0, 1);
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
            float length = Math.Clamp(room, sizes.Min, sizes.Flexible > 0 ? MathF.Max(room, sizes.Min) : sizes.Preferred);
            PlaceIn(child, axis, GetStart(axis, length), length);
        }
    }

    private void PlaceIn(RectTransform child, int axis, float position, float length)
    {
        if (Controls(axis)) PlaceChild(child, axis, position, length);
        else PlaceChild(child, axis, position + ((length - child.Rect.Size[axis]) * ChildAlignment.FreeShare()[axis]));
    }

    private LayoutSizes GetChildSizes(RectTransform child, int axis)
    {
        var sizes = Controls(axis) ? LayoutSystem.GetSizes(child, axis) : new LayoutSizes(child.Rect.Size[axis], child.Rect.Size[axis], 0);
        return (axis == 0 ? ExpandWidth : ExpandHeight) ? sizes with { Flexible = MathF.Max(sizes.Flexible, 1) } : sizes;
    }

    private bool Controls(int axis) => axis == 0 ? ControlWidth : ControlHeight;

    private float Inner(int axis) => axis == 0 ? Padding.Across : Padding.Upright;
}

/// <summary>Places its children in a row, from left to right.</summary>
[Exposed]
public class HorizontalLayoutGroup : LinearLayoutGroup
{
    public override void CalculateHorizontalInput()
    {
        base.CalculateHorizontalInput();
        CalculateAlong(0, stacked: true);
    }

    public override void CalculateVerticalInput() => CalculateAlong(1, stacked: false);

    public override void SetHorizontal() => PlaceAlong(0, stacked: true);

    public override void SetVertical() => PlaceAlong(1, stacked: false);
}

/// <summary>Places its children in a column, from top to bottom.</summary>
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
