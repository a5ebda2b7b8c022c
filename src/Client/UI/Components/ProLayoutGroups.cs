using Engine.UI;
using Engine.UI.Layout;

namespace KX.Utility;

// Layout groups that skip children with scale 0: panels hide entries in this way, without deactivating them.

[Exposed]
public sealed class GridLayoutGroupPro : GridLayoutGroup
{
    protected override void CollectChildren() => ShownChildren.Collect(Transform, LaidOut);

    protected override void OnLateFrame() => ShownChildren.Watch(RectTransform, LaidOut);
}

[Exposed]
public sealed class HorizontalLayoutGroupPro : HorizontalLayoutGroup
{
    protected override void CollectChildren() => ShownChildren.Collect(Transform, LaidOut);

    protected override void OnLateFrame() => ShownChildren.Watch(RectTransform, LaidOut);
}

[Exposed]
public sealed class VerticalLayoutGroupPro : VerticalLayoutGroup
{
    protected override void CollectChildren() => ShownChildren.Collect(Transform, LaidOut);

    protected override void OnLateFrame() => ShownChildren.Watch(RectTransform, LaidOut);
}

internal static class ShownChildren
{
    public static void Collect(Transform group, List<RectTransform> into)
    {
        into.Clear();
        for (int i = 0; i < group.ChildCount; i++)
            if (IsShown(group.GetChild(i))) into.Add((RectTransform)group.GetChild(i));
    }

    /// <summary>
    /// Requests a new layout when the visible children have changed. Called each frame, since children are hidden by scale 0, which raises no event.
    /// </summary>
    /// <param name="laidOut">The children that the current layout contains.</param>
    public static void Watch(RectTransform group, List<RectTransform> laidOut)
    {
        int shown = 0;
        bool isSame = true;
        for (int i = 0; i < group.ChildCount; i++)
        {
            if (!IsShown(group.GetChild(i))) continue;
            isSame &= shown < laidOut.Count && laidOut[shown] == group.GetChild(i);
            shown++;
        }

        if (!isSame || shown != laidOut.Count) LayoutSystem.MarkForRebuild(group);
    }

    private static bool IsShown(Transform child) => child is RectTransform { GameObject.ActiveInHierarchy: true } && child.LocalScale != Vector3.Zero;
}
