namespace Framework;

/// <summary>The open list of a search: a priority queue with the lowest estimated total cost on top.</summary>
/// <remarks>
/// A binary heap with an unusual layout: slot 0 has slot 1 as its only child, and every other slot n has the children 2n and 2n + 1. Nodes that count
/// as equal are never swapped. A change of either would change which of several equally good paths is found.
/// </remarks>
/// <param name="comparer">Orders the nodes: the greatest is on top. Null for <see cref="AStarNodeComparer"/>.</param>
public sealed class AStarOpen(int capacity = AStarOpen.DEFAULT_CAPACITY, IComparer<AStarNode>? comparer = null)
{
    public const int DEFAULT_CAPACITY = 16;

    private readonly IComparer<AStarNode> comparer = comparer ?? new AStarNodeComparer();
    private AStarNode[] heap = new AStarNode[capacity];

    public int Count { get; private set; }

    public void Clear() => Count = 0;

    public void Push(AStarNode v)
    {
        if (Count == heap.Length) Array.Resize(ref heap, Math.Max(Count * 2, DEFAULT_CAPACITY));
        Place(v, Count++);
        SiftUp(v.HeapIndex);
    }

    public AStarNode Top() => Count > 0 ? heap[0] : throw new InvalidOperationException("PriorityQueue is empty!");

    public AStarNode Pop()
    {
        var top = Top();
        Count--;
        Place(heap[Count], 0);
        if (Count > 1) SiftDown(0);
        return top;
    }

    /// <summary>Moves a node to its new position after its cost was lowered. Ignores a node that is not in the list.</summary>
    public void SiftUpNode(AStarNode node)
    {
        if (node.HeapIndex < Count && heap[node.HeapIndex] == node) SiftUp(node.HeapIndex);
    }

    private void SiftUp(int n)
    {
        var node = heap[n];
        for (; n > 0 && comparer.Compare(node, heap[n / 2]) > 0; n /= 2) Place(heap[n / 2], n);
        Place(node, n);
    }

    private void SiftDown(int n)
    {
        var node = heap[n];
        for (int child = n == 0 ? 1 : n * 2; child < Count; child = n * 2)
        {
            if (child + 1 < Count && n > 0 && comparer.Compare(heap[child + 1], heap[child]) > 0) child++;
            if (comparer.Compare(node, heap[child]) >= 0) break;
            Place(heap[child], n);
            n = child;
        }

        Place(node, n);
    }

    private void Place(AStarNode node, int slot)
    {
        heap[slot] = node;
        node.HeapIndex = slot;
    }
}
