using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Layout;

namespace KX.Utility;

/// <summary>An endless scroll view that repeats its templates in order. Items far outside the view are destroyed.</summary>
/// <remarks>The content needs a layout group and a size fitter, and as many items as fill the view to begin with.</remarks>
[Exposed]
public abstract class UILoopScroll : ScrollView
{
    /// <summary>The maximum number of items that are added or removed in a frame.</summary>
    private const int MaxAtOnce = 32;

    private int itemTypeStart;
    private int itemTypeEnd;
    private bool init;

    [Exposed] public List<GameObject> itemTemplates { get; set; } = [];

    /// <summary>Whether <see cref="Init"/> is called when the component is added.</summary>
    [Exposed] public bool initOnAwake;

    /// <summary>The scroll axis: 0 for horizontal, 1 for vertical.</summary>
    private protected abstract int Axis { get; }

    [Exposed]
    public void AddItemTemplate(GameObject? template)
    {
        if (template) itemTemplates.Add(template!);
    }

    /// <summary>
    /// Starts to add and remove items. The existing children count as the first ones, except for inactive templates, which are moved out of the
    /// content.
    /// </summary>
    [Exposed]
    public void Init()
    {
        foreach (var template in itemTemplates)
            if (template && !template.ActiveSelf && template.Transform.Parent == Content) PutAside(template);
        (itemTypeStart, itemTypeEnd) = (0, Math.Max(0, Content!.ChildCount - 1));
        init = true;
    }

    protected override void OnAdded()
    {
        if (initOnAwake) Init();
    }

    protected override void OnLateFrame()
    {
        if (init && itemTemplates.Count > 0)
        {
            for (int i = 0; i < MaxAtOnce && TryAddOrRemove(); i++)
            {
            }
        }

        base.OnLateFrame();
    }

    /// <summary>
    /// Adds or removes one item at an end of the content, so that it extends one to about two view lengths beyond each end of the view. Returns
    /// false when there is nothing to change.
    /// </summary>
    private bool TryAddOrRemove()
    {
        var (view, strip) = (View.Rect, Content!.RectIn(View));
        float room = view.Size[Axis];
        if (strip.Size[Axis] < room) return false;
        var (before, after) = (view.Min[Axis] - strip.Min[Axis], strip.Max[Axis] - view.Max[Axis]);
        if (Axis == 1) (before, after) = (after, before);
        if (after < room) Add(atEnd: true);
        else if (before < room) Add(atEnd: false);
        else if (before - LengthOf(0) > room * 2) Remove(0);
        else if (after - LengthOf(Content!.ChildCount - 1) > room * 2) Remove(Content.ChildCount - 1);
        else return false;
        return true;
    }

    private float LengthOf(int item) => ((RectTransform)Content!.GetChild(item)).Rect.Size[Axis];

    private void Add(bool atEnd)
    {
        if (atEnd) itemTypeEnd++;
        else StepBack(ref itemTypeStart);
        int type = atEnd ? itemTypeEnd : itemTypeStart;
        var template = itemTemplates[type % itemTemplates.Count];
        var anchor = Content!.GetChild(atEnd ? 0 : Content.ChildCount - 1);
        var position = anchor.Position;
        var item = GameObject.Instantiate(template, Content);
        item.Name = template.Name;
        item.SetActive(true);
        if (!atEnd) item.Transform.SiblingIndex = 0;
        item.GetComponent<ScrollItem>()?.OnInitItem(type);
        KeepInPlace(anchor, position);
    }

    private void Remove(int at)
    {
        if (at == 0) itemTypeStart++;
        else StepBack(ref itemTypeEnd);
        var anchor = Content!.GetChild(at == 0 ? Content.ChildCount - 1 : 0);
        var position = anchor.Position;
        var item = Content.GetChild(at).GameObject;
        if (itemTemplates.Contains(item)) PutAside(item);
        else DestroyNow(item);
        KeepInPlace(anchor, position);
    }

    /// <summary>Hides a template beside the content, where it is kept for further copies.</summary>
    private void PutAside(GameObject template)
    {
        template.SetActive(false);
        template.Transform.SetParent(Transform, keepWorldPlacement: false);
    }

    private void StepBack(ref int type) => type = type > 0 ? type - 1 : itemTemplates.Count - 1;

    /// <summary>
    /// Updates the layout after an item was added or removed, and shifts the content so that the visible items stay where they are.
    /// </summary>
    /// <param name="anchor">An item that was neither added nor removed.</param>
    /// <param name="position">The position of that item before the change, in world space.</param>
    private void KeepInPlace(Transform anchor, Vector3 position)
    {
        LayoutSystem.RebuildNow(Content!);
        var offset = Content!.Parent!.InverseTransformVector(position - anchor.Position);
        ShiftContent(new Vector2(offset.X, offset.Y));
    }
}

[Exposed]
public sealed class UILoopHorizontalScroll : UILoopScroll
{
    private protected override int Axis => 0;
}

[Exposed]
public sealed class UILoopVerticalScroll : UILoopScroll
{
    private protected override int Axis => 1;
}

/// <summary>An item of an endless scroll view. Appends its index to its name, and takes one of three widths according to its index.</summary>
public class ScrollItem : Behaviour
{
    private static readonly float[] widths = [60, 90, 120];

    public virtual void OnInitItem(int idx)
    {
        GameObject.Name += $"{idx}";
        GameObject.GetOrAddComponent<LayoutElement>().PreferredWidth = widths[Math.Abs(idx) % widths.Length];
    }
}
