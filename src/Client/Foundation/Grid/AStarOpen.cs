namespace Framework;

/// <summary>The nodes that a search may go on from, the most promising one on top.</summary>
/// <remarks>
/// A binary heap in which slot 0 has slot 1 as its only child, and every other slot n has 2n and 2n + 1. Nodes that count as
/// equal never pass each other. Both decide which of several equally good paths is found.
/// </remarks>
public sealed class AStarOpen(int capacity = AStarOpen.DEFAULT_CAPACITY, IComparer<AStarNode>? comparer = null)
{
    public const int DEFAULT_CAPACITY = 16;

    private readonly IComparer<AStarNode> m_Comparer = comparer ?? new AStarNodeComparer();
    private AStarNode[] m_Heap = new AStarNode[capacity];

    public int Count { get; private set; }

    public void Clear() => Count = 0;

    public void Push(AStarNode v)
    {
        if (Count == m_Heap.Length) Array.Resize(ref m_Heap, Math.Max(Count * 2, DEFAULT_CAPACITY));
        Place(v, Count++);
        SiftUp(v.Slot);
    }

    public AStarNode Top() => Count > 0 ? m_Heap[0] : throw new InvalidOperationException("PriorityQueue is empty!");

    public AStarNode Pop()
    {
        var top = Top();
        Count--;
        Place(m_Heap[Count], 0);
        if (Count > 1) SiftDown(0);
        return top;
    }

    /// <summary>Moves a node up after it has become more promising. One that is not held stays out.</summary>
    public void SiftUpNode(AStarNode node)
    {
        if (node.Slot < Count && m_Heap[node.Slot] == node) SiftUp(node.Slot);
    }

    private void SiftUp(int n)
    {
        var node = m_Heap[n];
        for (; n > 0 && m_Comparer.Compare(node, m_Heap[n / 2]) > 0; n /= 2) Place(m_Heap[n / 2], n);
        Place(node, n);
    }

    private void SiftDown(int n)
    {
        var node = m_Heap[n];
        for (int child = n == 0 ? 1 : n * 2; child < Count; child = n * 2)
        {
            if (child + 1 < Count && n > 0 && m_Comparer.Compare(m_Heap[child + 1], m_Heap[child]) > 0) child++;
            if (m_Comparer.Compare(node, m_Heap[child]) >= 0) break;
            Place(m_Heap[child], n);
            n = child;
        }

        Place(node, n);
    }

    private void Place(AStarNode node, int slot)
    {
        m_Heap[slot] = node;
        node.Slot = slot;
    }
}
