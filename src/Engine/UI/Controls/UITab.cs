using Engine.UI.Theming;

namespace Engine.UI.Controls;

/// <summary>A tab: a button of a group in which at most one is on.</summary>
[Exposed]
public class UITab : UIButton
{
    [Exposed] public Action<bool>? actionChange { get; set; }

    /// <summary>Whether a click turns the tab on. If not, a click calls <see cref="UIButton.actionClick"/> instead.</summary>
    [Exposed, Stored] public bool autoSwitch { get; set; } = true;

    /// <summary>The root object of the tab group, above its tabs; null for the parent. Of the tabs with the same root, at most one is on.</summary>
    [Exposed, Stored] public Transform? group { get; set; }

    public override void ClearListeners()
    {
        base.ClearListeners();
        actionChange = null;
    }

    [Exposed, Stored]
    public bool isOn
    {
        get;
        set
        {
            // A copy without a parent is off, since another tab of the original's group is on.
            if (field == value || (value && GameObject is { Scene: null } && !IsInGroup)) return;
            field = value;
            if (value) TurnOthersOff();
            Refresh();
            actionChange?.Invoke(value);
        }
    }

    public override bool IsMarked => isOn;

    private Transform? GroupRoot => group.OrNull() ?? Transform.Parent;

    private bool IsInGroup => GroupRoot.OrNull() is { } top && Transform.IsChildOf(top);

    private protected override void Use()
    {
        if (!IsInteractable) return;
        ThemeSounds.Play(Sound);
        if (autoSwitch) isOn = true;
        else actionClick?.Invoke();
    }

    private void TurnOthersOff()
    {
        if (!GameObject || GroupRoot.OrNull() is not { } top) return;
        var tabs = new List<UITab>();
        top.GetComponentsInChildren(tabs, includeInactive: true);
        foreach (var tab in tabs)
            if (tab != this && tab.GroupRoot == top) tab.isOn = false;
    }
}
