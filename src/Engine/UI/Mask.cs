namespace Engine.UI;

/// <summary>Shows what is below it only inside its own rectangle.</summary>
/// <remarks>
/// Elements of the interface are cut by the shader that draws them. Models that are drawn over the interface are cut by the
/// stencil: a mask with a stencil value leaves it in the picture, and their materials ask for it.
/// </remarks>
[Exposed]
public sealed class Mask : RectBehaviour
{
    private int stencilValue;

    /// <summary>The bits written into the stencil over the mask's rectangle; 0 writes none.</summary>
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
