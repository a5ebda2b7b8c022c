namespace Engine.UI.Layout;

/// <summary>Gives an object the size that its own content asks for.</summary>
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

/// <summary>What a <see cref="SizeFitter"/> does to one axis.</summary>
[Exposed]
public enum SizeFit
{
    Free = 0,
    Min = 1,
    Preferred = 2,
}
