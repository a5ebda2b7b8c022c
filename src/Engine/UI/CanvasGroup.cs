using Engine.UI.Controls;

namespace Engine.UI;

/// <summary>Controls opacity, interaction and pointer hits for its object and all children, nested canvases included.</summary>
[Exposed]
public sealed class CanvasGroup : Behaviour
{
    /// <summary>A factor on the opacity of the elements in the group, from 0 to 1.</summary>
    [Exposed, Stored] public float Alpha { get; set; } = 1;

    /// <summary>Whether controls in the group can be used.</summary>
    [Exposed, Stored] public bool Interactable { get; set => Change(ref field, value); } = true;

    /// <summary>Whether the pointer can hit elements in the group.</summary>
    [Exposed, Stored] public bool BlocksRaycasts { get; set; } = true;

    /// <summary>Whether the settings of parent groups are ignored.</summary>
    [Exposed, Stored] public bool IgnoreParentGroups { get; set => Change(ref field, value); }

    protected internal override void OnEnable() => OnSwitched();

    protected internal override void OnDisable() => OnSwitched();

    private void OnSwitched()
    {
        MarkOrder();
        if (!Interactable || IgnoreParentGroups) UpdateControls();
    }

    private void Change(ref bool field, bool value)
    {
        if (field == value) return;
        field = value;
        UpdateControls();
    }

    private void UpdateControls()
    {
        if (GameObject && GameObject.ActiveInHierarchy) Selectable.UpdateBelow(Transform);
    }

    private void MarkOrder()
    {
        if (Transform is RectTransform rect) CanvasRegistry.OnHierarchyChanged(rect);
    }
}
