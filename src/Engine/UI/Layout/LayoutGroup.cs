namespace Engine.UI.Layout;

/// <summary>Base class of components that arrange their children.</summary>
[Exposed]
public abstract class LayoutGroup : RectBehaviour, ILayoutElement
{
    private readonly LayoutSizes[] sizes = [LayoutSizes.None, LayoutSizes.None];

    [Exposed, Stored] public Insets Padding { get; set => Change(ref field, value); }

    /// <summary>The position of the children in the available space.</summary>
    [Exposed, Stored] public Alignment ChildAlignment { get; set => Change(ref field, value); }

    [Exposed] public float PreferredWidth => sizes[0].Preferred;

    [Exposed] public float PreferredHeight => sizes[1].Preferred;

    public virtual int LayoutPriority => 0;

    /// <summary>The arranged children, in order. Collected by <see cref="CalculateHorizontalInput"/>.</summary>
    protected List<RectTransform> LaidOut { get; } = [];

    public LayoutSizes GetLayoutSizes(int axis) => sizes[axis];

    // ---- The four layout passes, in their order --------------------------------------------------------------

    /// <summary>Collects the children and calculates the width they need.</summary>
    public virtual void CalculateHorizontalInput() => CollectChildren();

    public abstract void CalculateVerticalInput();

    public abstract void SetHorizontal();

    public abstract void SetVertical();

    // ---- For derived classes ---------------------------------------------------------------------------------

    /// <summary>Collects all active children that don't ignore the layout.</summary>
    protected virtual void CollectChildren()
    {
        LaidOut.Clear();
        for (int i = 0; i < Transform.ChildCount; i++)
        {
            if (Transform.GetChild(i) is not RectTransform { GameObject.ActiveInHierarchy: true } child) continue;
            if (child.GetComponent<LayoutElement>() is not { IgnoreLayout: true }) LaidOut.Add(child);
        }
    }

    protected void SetLayoutSizes(int axis, float min, float preferred, float flexible) =>
        sizes[axis] = new LayoutSizes(min, preferred, flexible);

    /// <summary>Sets a child's distance from the left (axis 0) or the top (axis 1), and its size if one is given.</summary>
    protected static void PlaceChild(RectTransform child, int axis, float position, float? size = null)
    {
        float length = size ?? child.Rect.Size[axis];
        child.SetInsetFromParentEdge(axis == 0 ? RectEdge.Left : RectEdge.Top, position, length);
    }

    /// <summary>Returns the distance of the first child from the left (axis 0) or the top (axis 1), by the alignment.</summary>
    /// <param name="needed">The size of all children together, without the padding.</param>
    protected float GetStart(int axis, float needed)
    {
        float free = RectTransform.Rect.Size[axis] - needed - (axis == 0 ? Padding.Across : Padding.Upright);
        return (axis == 0 ? Padding.Left : Padding.Top) + (free * ChildAlignment.GetLeadingFraction()[axis]);
    }

    protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        LayoutSystem.MarkForRebuild(this);
    }

    protected internal override void OnEnable()
    {
        RectTransform.HasLayout = true;
        LayoutSystem.Register(this);
        LayoutSystem.MarkForRebuild(RectTransform);
    }

    protected internal override void OnDisable()
    {
        LayoutSystem.Unregister(this);
        LayoutSystem.MarkForRebuild(RectTransform);
    }
}
