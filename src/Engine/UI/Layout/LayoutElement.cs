/*
 * Holds sizes set by hand and hands them to LayoutSystem.GetSizes, which combines them with those
 * of the object's other components. Setters and enabling or disabling mark the object for a
 * rebuild, and the new sizes take effect when the layout system next runs.
 * LayoutGroup.CollectChildren reads IgnoreLayout to leave the object out.
 */
namespace Engine.UI.Layout;

/// <summary>Overrides the sizes that its object requests from the layout group. Negative values override nothing.</summary>
[Exposed]
public sealed class LayoutElement : Behaviour, ILayoutElement
{
    /// <summary>
    /// Starts at -1 throughout, which GetSizes skips value by value. Setting only PreferredWidth to
    /// 200 therefore leaves the minimum to the other components.
    /// </summary>
    private LayoutSizes across = LayoutSizes.None;
    private LayoutSizes upright = LayoutSizes.None;
    private bool ignoreLayout;

    /// <summary>Whether the layout group ignores the object.</summary>
    [Exposed, Stored]
    public bool IgnoreLayout
    {
        get => ignoreLayout;
        set
        {
            if (ignoreLayout == value) return;
            ignoreLayout = value;
            LayoutSystem.MarkForRebuild(this);
        }
    }

    [Exposed, Stored]
    public float MinWidth
    {
        get => across.Min;
        set => Change(ref across, across with { Min = value });
    }

    [Exposed, Stored]
    public float PreferredWidth
    {
        get => across.Preferred;
        set => Change(ref across, across with { Preferred = value });
    }

    [Exposed, Stored]
    public float FlexibleWidth
    {
        get => across.Flexible;
        set => Change(ref across, across with { Flexible = value });
    }

    [Exposed, Stored]
    public float MinHeight
    {
        get => upright.Min;
        set => Change(ref upright, upright with { Min = value });
    }

    [Exposed, Stored]
    public float PreferredHeight
    {
        get => upright.Preferred;
        set => Change(ref upright, upright with { Preferred = value });
    }

    [Exposed, Stored]
    public float FlexibleHeight
    {
        get => upright.Flexible;
        set => Change(ref upright, upright with { Flexible = value });
    }

    /// <summary>
    /// The default of 1 beats the 0 of images, labels and layout groups, so a smaller size set here
    /// wins too.
    /// </summary>
    [Stored]
    public int LayoutPriority { get; set; } = 1;

    public LayoutSizes GetLayoutSizes(int axis) => axis == 0 ? across : upright;

    /// <summary>
    /// GetSizes passes over disabled components, so switching this one changes the result.
    /// </summary>
    protected internal override void OnEnable() => LayoutSystem.MarkForRebuild(this);

    protected internal override void OnDisable() => LayoutSystem.MarkForRebuild(this);

    private void Change(ref LayoutSizes field, LayoutSizes value)
    {
        // An unchanged value triggers no rebuild.
        if (field == value) return;
        field = value;
        LayoutSystem.MarkForRebuild(this);
    }
}
