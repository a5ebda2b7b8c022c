namespace Engine.UI.Layout;

/// <summary>A component that has a say in how large its rectangle should be.</summary>
public interface ILayoutElement
{
    /// <summary>Where several components of one object speak, the highest is heard, and the larger of equals.</summary>
    int LayoutPriority { get; }

    /// <param name="axis">0 across, 1 up.</param>
    LayoutSizes GetLayoutSizes(int axis);
}
