namespace Framework;

/// <summary>Finds ways over a grid without bounds, by the costs and walls that the caller tells.</summary>
/// <remarks>One search runs at a time, on the main thread: an <see cref="AStarMethod"/> must not start another.</remarks>
public static class AStar
{
    private static readonly AStarOpen m_AStarOpen = new(1024);
    private static readonly Dictionary<long, AStarNode> m_NodePool = [];

    /// <summary>Kept from search to search. The first ones, as many as the pool holds, are the running search's, in the order it met them.</summary>
    private static readonly List<AStarNode> nodes = [];

    private static AStarMethod m_Method = null!;
    private static int m_MaxStep;

    /// <summary>Finds the first way that reaches a goal, which is not always the cheapest.</summary>
    /// <param name="path">The cells from the start to the goal, or else to the nearest cell found; null when that is the start.</param>
    /// <param name="maxStep">How many cells the search may meet; 0 for any number.</param>
    public static bool Search(Point2 start, out Point2[]? path, AStarMethod method, int maxStep = 0)
    {
        if (method is null) throw new ArgumentException("[Atar.Search]method can't be null!");
        path = null;
        if (method.IsArrive(start)) return true;

        m_Method = method;
        m_MaxStep = maxStep;
        try
        {
            var task = new AStarTask { m_Start = start };
            Open(GetNode(start.X, start.Y));
            while (AStarFindNode(task)) { }

            var target = task.m_EndNode ?? FindNearest();
            if (target.m_Parent is not null) path = Trace(target);
            return task.m_EndNode is not null;
        }
        finally
        {
            ClearNode();
        }
    }

    /// <summary>Goes on from the most promising node. False when the search is over.</summary>
    public static bool AStarFindNode(AStarTask task)
    {
        if (m_AStarOpen.Count == 0 || (m_MaxStep > 0 && m_NodePool.Count > m_MaxStep)) return false;
        var node = m_AStarOpen.Pop();
        node.m_State = AStarNodeState.Close;
        for (var direction = Direction8.Up; direction < Direction8.Max; direction++)
        {
            var next = node.tile + Direction8Utility.GetDirectionOffset(direction);
            AStarTestNode(next, m_Method.GetG(node.tile, direction), node, task);
        }

        return task.m_EndNode is null;
    }

    /// <summary>Looks at one neighbour, which a step of cost g reaches.</summary>
    public static void AStarTestNode(Point2 point, int g, AStarNode parent, AStarTask task)
    {
        if (!m_Method.CanMove(parent.tile, point)) return;
        var node = GetNode(point.X, point.Y);
        if (parent.m_Parent is { } before && before.tile - parent.tile != parent.tile - point) g += m_Method.GetGOnTurn();
        g += parent.G;

        switch (node.m_State)
        {
            case AStarNodeState.Open when g < node.G:
                node.G = g;
                node.m_Parent = parent;
                m_AStarOpen.SiftUpNode(node);
                break;
            case AStarNodeState.Init:
                node.G = g;
                node.m_Parent = parent;
                Open(node);
                if (m_Method.IsArrive(point)) task.m_EndNode = node;
                break;
        }
    }

    /// <summary>The running search's node of a cell, made when missing.</summary>
    public static AStarNode GetNode(int x, int y)
    {
        long key = GetKey(x, y);
        if (m_NodePool.TryGetValue(key, out var node)) return node;

        if (m_NodePool.Count == nodes.Count) nodes.Add(new AStarNode());
        node = nodes[m_NodePool.Count];
        node.tile = new Point2(x, y);
        node.G = node.H = 0;
        node.m_Parent = null;
        node.m_State = AStarNodeState.Init;
        m_NodePool.Add(key, node);
        return node;
    }

    /// <summary>One number for each cell, multiplied so that neighbours fall into different buckets.</summary>
    public static long GetKey(int x, int y) => unchecked((((long)x << 32) | (uint)y) * (long)0x9E3779B97F4A7C15);

    public static void ClearNode()
    {
        m_NodePool.Clear();
        m_AStarOpen.Clear();
    }

    private static void Open(AStarNode node)
    {
        node.H = m_Method.GetH(node.tile);
        node.m_State = AStarNodeState.Open;
        m_AStarOpen.Push(node);
    }

    private static AStarNode FindNearest()
    {
        var nearest = nodes[0];
        for (int i = 1; i < m_NodePool.Count; i++)
            if (nodes[i].H < nearest.H) nearest = nodes[i];
        return nearest;
    }

    private static Point2[] Trace(AStarNode target)
    {
        int length = 0;
        for (var node = target; node is not null; node = node.m_Parent) length++;
        var path = new Point2[length];
        for (var node = target; node is not null; node = node.m_Parent) path[--length] = node.tile;
        return path;
    }
}

/// <summary>A search under way.</summary>
public sealed class AStarTask
{
    public Point2 m_Start;

    /// <summary>The goal, once it is reached.</summary>
    public AStarNode? m_EndNode;
}
