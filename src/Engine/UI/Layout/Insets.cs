namespace Engine.UI.Layout;

/// <summary>The padding of a layout group: the distances from its four edges to its children.</summary>
[Exposed, Record]
public struct Insets(float left, float right, float top, float bottom)
{
    [Exposed] public float Left = left;
    [Exposed] public float Right = right;
    [Exposed] public float Top = top;
    [Exposed] public float Bottom = bottom;

    public Insets(float all) : this(all, all, all, all)
    {
    }

    public Insets(float sides, float ends) : this(sides, sides, ends, ends)
    {
    }

    public readonly float Across => Left + Right;

    public readonly float Upright => Top + Bottom;
}
