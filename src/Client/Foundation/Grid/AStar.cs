namespace Framework;

/// <summary>A* pathfinding on an unbounded grid, with costs and obstacles from the caller's <see cref="AStarMethod"/>.</summary>
/// <remarks>One search runs at a time, on the main thread: an <see cref="AStarMethod"/> must not start another.</remarks>
public static class AStar
{
    private static readonly AStarOpen aStarOpen = new(1024);
    private static readonly Dictionary<long, AStarNode> nodePool = [];

    /// <summary>Nodes reused by all searches. Those of the running search (in <see cref="nodePool"/>) come first, in order of discovery.</summary>
    private static readonly List<AStarNode> nodes = [];

    private static AStarMethod method = null!;
    private static int maxStep;

    /// <summary>Searches for a path to a goal. Returns whether the goal was reached. The path is not always the cheapest one.</summary>
    /// <param name="path">
    /// The cells from the start to the goal or, if it wasn't reached, to the nearest cell found. Null if that is the start itself.
    /// </param>
    /// <param name="maxStep">Ends the search once it has discovered more cells than this; 0 for no limit.</param>
    public static bool Search(Point2 start, out Point2[]? path, AStarMethod method, int maxStep = 0)
    {
        if (method is null) throw new ArgumentException("[Atar.Search]method can't be null!");
        path = null;
        if (method.IsArrive(start)) return true;

        AStar.method = method;
        AStar.maxStep = maxStep;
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

    /// <summary>
    /// Expands the open node with the lowest estimated total cost. Returns false when the search is over: at the goal, at the limit, or without
    /// open nodes.
    /// </summary>
    public static bool AStarFindNode(AStarTask task)
    {
        if (aStarOpen.Count == 0 || (maxStep > 0 && nodePool.Count > maxStep)) return false;
        var node = aStarOpen.Pop();
        node.m_State = AStarNodeState.Close;
        for (var direction = Direction8.Up; direction < Direction8.Max; direction++)
        {
            var next = node.tile + Direction8Utility.GetDirectionOffset(direction);
            AStarTestNode(next, method.GetG(node.tile, direction), node, task);
        }

        return task.m_EndNode is null;
    }

    /// <summary>Evaluates a step of cost <paramref name="g"/> to a neighbour cell: opens the cell, or lowers its cost, if it isn't blocked.</summary>
    public static void AStarTestNode(Point2 point, int g, AStarNode parent, AStarTask task)
    {
        if (!method.CanMove(parent.tile, point)) return;
        var node = GetNode(point.X, point.Y);
        if (parent.m_Parent is { } before && before.tile - parent.tile != parent.tile - point) g += method.GetGOnTurn();
        g += parent.G;

        switch (node.m_State)
        {
            case AStarNodeState.Open when g < node.G:
                node.G = g;
                node.m_Parent = parent;
                aStarOpen.SiftUpNode(node);
                break;
            case AStarNodeState.Init:
                node.G = g;
                node.m_Parent = parent;
                Open(node);
                if (method.IsArrive(point)) task.m_EndNode = node;
                break;
        }
    }

    /// <summary>Returns the running search's node of a cell. Creates it if missing.</summary>
    public static AStarNode GetNode(int x, int y)
    {
        long key = GetKey(x, y);
        if (nodePool.TryGetValue(key, out var node)) return node;

        if (nodePool.Count == nodes.Count) nodes.Add(new AStarNode());
        node = nodes[nodePool.Count];
        node.tile = new Point2(x, y);
        node.G = node.H = 0;
        node.m_Parent = null;
        node.m_State = AStarNodeState.Init;
        nodePool.Add(key, node);
        return node;
    }

    /// <summary>Returns a unique key for a cell, multiplied to spread neighbours over the hash buckets.</summary>
    public static long GetKey(int x, int y) => unchecked((((long)x << 32) | (uint)y) * (long)0x9E3779B97F4A7C15);

    public static void ClearNode()
    {
        nodePool.Clear();
        aStarOpen.Clear();
    }

    private static void Open(AStarNode node)
    {
        node.H = method.GetH(node.tile);
        node.m_State = AStarNodeState.Open;
        aStarOpen.Push(node);
    }

    private static AStarNode FindNearest()
    {
        var nearest = nodes[0];
        for (int i = 1; i < nodePool.Count; i++)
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

/// <summary>The start of a search, and its goal once reached.</summary>
public sealed class AStarTask
{
    public Point2 m_Start;

    /// <summary>The node of the goal; null until it is reached.</summary>
    public AStarNode? m_EndNode;
}
