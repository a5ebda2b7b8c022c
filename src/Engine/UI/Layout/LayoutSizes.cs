namespace Engine.UI.Layout;

/// <summary>The sizes that an element requests along one axis. Negative values mean that it specifies none.</summary>
/// <param name="Min">The minimum size, even if there isn't enough space.</param>
/// <param name="Preferred">The size if there is enough space.</param>
/// <param name="Flexible">The weight of the element when the remaining space is distributed.</param>
public readonly record struct LayoutSizes(float Min, float Preferred, float Flexible)
{
    public static readonly LayoutSizes None = new(-1, -1, -1);
}
