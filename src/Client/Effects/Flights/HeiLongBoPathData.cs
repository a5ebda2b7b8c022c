namespace KX.Game;

/// <summary>The waypoints of a part of an effect, in the local space of the part's parent.</summary>
[Record]
public sealed class HeiLongBoPathData
{
    public int index;
    public Vector3[] paths = [];
}
