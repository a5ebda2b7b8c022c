namespace KX.Game;

/// <summary>A path for a part of an effect, in the local space of its parent.</summary>
[Record]
public sealed class HeiLongBoPathData
{
    public int index;
    public Vector3[] paths = [];
}
