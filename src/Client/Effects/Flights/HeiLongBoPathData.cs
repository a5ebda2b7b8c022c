namespace KX.Game;

/// <summary>A way that a piece of an effect takes, as its parent sees it.</summary>
[Record]
public sealed class HeiLongBoPathData
{
    public int index;
    public Vector3[] paths = [];
}
