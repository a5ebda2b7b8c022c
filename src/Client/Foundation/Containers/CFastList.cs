namespace Framework;

/// <summary>A linked list whose nodes can be held on to.</summary>
/// <remarks>One more node stands behind the last element. It marks the end, and moves with the elements when lists are swapped.</remarks>
public sealed class CFastList<T>
{
    private CFastListNode m_pEnd = new();
    private CFastListNode m_pHeader;
    private iterator m_pEndItera;
    private int m_nCount;

    public CFastList()
    {
        m_pHeader = m_pEnd.m_pLast = m_pEnd;
        m_pEndItera = new iterator(m_pEnd);
    }

    /// <summary>An element with its neighbours.</summary>
    public sealed class CFastListNode
    {
        public CFastListNode? m_pLast;
        public CFastListNode? m_pNext;
        public T? m_value;
    }

#pragma warning disable CS8981 // A plain word, and the right one.
    /// <summary>A place in a list.</summary>
    public readonly record struct iterator(CFastListNode m_pNode)
    {
        public T? value => m_pNode.m_value;

        public CFastListNode ptr => m_pNode;

        public static iterator operator ++(iterator at) => new(at.m_pNode.m_pNext!);
    }
#pragma warning restore CS8981

    public int size() => m_nCount;

    /// <summary>The first element; nothing in an empty list.</summary>
    public T? front() => m_pHeader.m_value;

    public T? back() => m_pEnd.m_pLast!.m_value;

    public CFastListNode front_ptr() => m_pHeader;

    /// <summary>The node behind the last element.</summary>
    public CFastListNode back_ptr() => m_pEnd;

    public iterator begin() => new(m_pHeader);

    public iterator end() => m_pEndItera;

    public void push_back(T value) => push_back(new CFastListNode { m_value = value });

    public void push_back(CFastListNode pNode)
    {
        var last = m_nCount == 0 ? null : m_pEnd.m_pLast;
        if (last is null) m_pHeader = pNode;
        else last.m_pNext = pNode;
        pNode.m_pLast = last;
        pNode.m_pNext = m_pEnd;
        m_pEnd.m_pLast = pNode;
        m_nCount++;
    }

    public void pop_front()
    {
        if (m_nCount > 0) Unlink(m_pHeader);
    }

    public void pop_back()
    {
        if (m_nCount > 0) Unlink(m_pEnd.m_pLast!);
    }

    /// <summary>Removes the element at a place; take the next place before.</summary>
    public void erase(iterator itWhere)
    {
        if (itWhere != m_pEndItera) Unlink(itWhere.m_pNode);
    }

    public void clear()
    {
        while (m_nCount > 0) Unlink(m_pHeader);
    }

    /// <summary>Exchanges the elements of two lists without touching any of them.</summary>
    public void swap(CFastList<T> other)
    {
        (m_pHeader, other.m_pHeader) = (other.m_pHeader, m_pHeader);
        (m_pEnd, other.m_pEnd) = (other.m_pEnd, m_pEnd);
        (m_pEndItera, other.m_pEndItera) = (other.m_pEndItera, m_pEndItera);
        (m_nCount, other.m_nCount) = (other.m_nCount, m_nCount);
    }

    /// <summary>The first node has none before it, and the end of an empty list has itself.</summary>
    private void Unlink(CFastListNode node)
    {
        var (before, after) = (node.m_pLast, node.m_pNext!);
        if (before is null) m_pHeader = after;
        else before.m_pNext = after;
        after.m_pLast = before is null && after == m_pEnd ? m_pEnd : before;
        node.m_pLast = node.m_pNext = null;
        m_nCount--;
    }
}
