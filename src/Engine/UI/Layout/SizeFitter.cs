namespace Engine.UI.Layout;

/// <summary>Sets the size of an object to that of its content.</summary>
[Exposed]
public sealed class SizeFitter : Behaviour
{
    [Exposed, Stored] public SizeFit Horizontal { get; set => Change(ref field, value); }

    [Exposed, Stored] public SizeFit Vertical { get; set => Change(ref field, value); }

    internal void Fit(int axis)
    {
        var fit = axis == 0 ? Horizontal : Vertical;
        if (fit == SizeFit.Free || Transform is not RectTransform rect) return;
        var sizes = LayoutSystem.GetSizes(rect, axis);
        rect.SetSize(axis, fit == SizeFit.Min ? sizes.Min : sizes.Preferred);
    }

    protected internal override void OnEnable()
    {
        if (Transform is not RectTransform rect) return;
        rect.HasLayout = true;
        LayoutSystem.MarkForRebuild(rect);
    }

    private void Change(ref SizeFit field, SizeFit value)
    {
        if (field == value) return;
        field = value;
        LayoutSystem.MarkForRebuild(this);
    }
}

/// <summary>The size that a <see cref="SizeFitter"/> sets along an axis. The values are stored.</summary>
[Exposed]
public enum SizeFit
{
    Free = 0,
    Min = 1,
    Preferred = 2,
}
