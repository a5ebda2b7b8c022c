namespace Engine.UI;

/// <summary>Clips its children to its rectangle.</summary>
/// <remarks>
/// Interface elements are clipped by their shader. Models drawn over the interface are clipped by the stencil buffer:
/// a mask with a stencil value writes it, and the materials of the models test for it.
/// </remarks>
[Exposed]
public sealed class Mask : RectBehaviour
{
    private int stencilValue;

    /// <summary>The bits that the mask sets in the stencil buffer, so that models can be clipped to its rectangle; 0 for none.</summary>
    [Exposed, Stored]
    public int StencilValue
    {
        get => stencilValue;
        set
        {
            stencilValue = value;
            MarkOrder();
        }
    }

    protected internal override void OnEnable() => MarkOrder();

    protected internal override void OnDisable() => MarkOrder();

    private void MarkOrder()
    {
        if (GameObject && Transform is RectTransform rect) CanvasRegistry.OnHierarchyChanged(rect);
    }
}
