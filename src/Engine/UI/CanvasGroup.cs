using Engine.UI.Controls;

namespace Engine.UI;

/// <summary>Fades, locks or opens to the pointer everything on its object and below.</summary>
[Exposed]
public sealed class CanvasGroup : Behaviour
{
    /// <summary>Multiplies the alpha of everything below.</summary>
    [Exposed, Stored] public float Alpha { get; set; } = 1;

    /// <summary>Whether controls below react.</summary>
    [Exposed, Stored] public bool Interactable { get; set => Change(ref field, value); } = true;

    /// <summary>Whether the pointer can hit what is below.</summary>
    [Exposed, Stored] public bool BlocksRaycasts { get; set; } = true;

    /// <summary>Makes the group independent of those above it.</summary>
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
