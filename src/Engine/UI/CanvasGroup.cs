namespace Engine.UI;

/// <summary>Fades, locks or opens to the pointer everything on its object and below.</summary>
[Exposed]
public sealed class CanvasGroup : Behaviour
{
    /// <summary>Multiplies the alpha of everything below.</summary>
    [Exposed, Stored] public float Alpha { get; set; } = 1;

    /// <summary>Whether controls below react.</summary>
    [Exposed, Stored] public bool Interactable { get; set; } = true;

    /// <summary>Whether the pointer can hit what is below.</summary>
    [Exposed, Stored] public bool BlocksRaycasts { get; set; } = true;

    /// <summary>Makes the group independent of those above it.</summary>
    [Exposed, Stored] public bool IgnoreParentGroups { get; set; }

    protected internal override void OnEnable() => MarkOrder();

    protected internal override void OnDisable() => MarkOrder();

    private void MarkOrder()
    {
        if (Transform is RectTransform rect) CanvasRegistry.OnHierarchyChanged(rect);
    }
}
