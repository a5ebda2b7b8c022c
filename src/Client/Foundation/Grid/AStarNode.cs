namespace Framework;

/// <summary>The state of a cell in a search.</summary>
public enum AStarNodeState
{
    Init = 0,
    Open = 1,
    Close = 2,
}

/// <summary>A cell discovered by a search.</summary>
public sealed class AStarNode
{
    public Point2 tile;

    /// <summary>The cost of the best known path from the start.</summary>
    public int G;

    /// <summary>The estimated cost to the goal.</summary>
    internal int H;

    public AStarNode? m_Parent;
    public AStarNodeState m_State;

    /// <summary>The node's index in the open list, so that the list need not search for it.</summary>
    internal int HeapIndex;

    public int F => G + H;
}

/// <summary>Orders nodes by priority: the one with the lower total cost F counts as the greater.</summary>
public sealed class AStarNodeComparer : IComparer<AStarNode>
{
    public int Compare(AStarNode? x, AStarNode? y) => y!.F.CompareTo(x!.F);
}
