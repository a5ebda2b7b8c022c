namespace Engine.UI.Layout;

/// <summary>A component that specifies the layout sizes of its object, for the layout group of its parent or a size fitter.</summary>
public interface ILayoutElement
{
    /// <summary>If several components of an object specify a size, the highest priority wins; among equal ones, the larger size.</summary>
    int LayoutPriority { get; }

    /// <summary>Returns the sizes that the component requests along an axis.</summary>
    /// <param name="axis">0 for the width, 1 for the height.</param>
    LayoutSizes GetLayoutSizes(int axis);
}
