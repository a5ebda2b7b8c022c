namespace Framework;

/// <summary>How far a search has come with a cell.</summary>
public enum AStarNodeState
{
    Init = 0,
    Open = 1,
    Close = 2,
}

/// <summary>A cell that a search has met.</summary>
public sealed class AStarNode
{
    public Point2 tile;

    /// <summary>The cost from the start.</summary>
    public int G;

    /// <summary>The estimated cost to the goal.</summary>
    internal int H;

    public AStarNode? m_Parent;
    public AStarNodeState m_State;

    /// <summary>Where the open list holds the node, so that it need not look for it.</summary>
    internal int Slot;

    public int F => G + H;
}

/// <summary>Orders nodes by promise: the one with the smaller F counts as the greater.</summary>
public sealed class AStarNodeComparer : IComparer<AStarNode>
{
    public int Compare(AStarNode? x, AStarNode? y) => y!.F.CompareTo(x!.F);
}
