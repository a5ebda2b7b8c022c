namespace KX.Game;

/// <summary>The waypoints of a part of an effect, in the local space of the part's parent.</summary>
[Record]
public sealed class HeiLongBoPathData
{
    /// <summary>The number of the path, from 0. Only stored.</summary>
    public int index;
    public Vector3[] paths = [];
}
