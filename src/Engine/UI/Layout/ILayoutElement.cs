namespace Engine.UI.Layout;

/// <summary>A component that affects the size of its rectangle in a layout group.</summary>
public interface ILayoutElement
{
    /// <summary>If several components of an object specify a size, the highest priority wins; among equal ones, the larger size.</summary>
    int LayoutPriority { get; }

    /// <param name="axis">0 for the width, 1 for the height.</param>
    LayoutSizes GetLayoutSizes(int axis);
}
