namespace Framework;

/// <summary>A doubly linked list that exposes its nodes.</summary>
/// <remarks>A sentinel node behind the last element marks the end. It moves with the elements when lists are swapped.</remarks>
public sealed class CFastList<T>
{
    private CFastListNode pEnd = new();
    private CFastListNode pHeader;
    private iterator pEndItera;
    private int nCount;

    public CFastList()
    {
        pHeader = pEnd.m_pLast = pEnd;
        pEndItera = new iterator(pEnd);
    }

    /// <summary>A node: an element with links to its neighbours.</summary>
    public sealed class CFastListNode
    {
        public CFastListNode? m_pLast;
        public CFastListNode? m_pNext;
        public T? m_value;
    }

#pragma warning disable CS8981 // Lower case, like the members of this class.
    /// <summary>A position in a list.</summary>
    public readonly record struct iterator(CFastListNode m_pNode)
    {
        public T? value => m_pNode.m_value;

        public CFastListNode ptr => m_pNode;

        public static iterator operator ++(iterator at) => new(at.m_pNode.m_pNext!);
    }
#pragma warning restore CS8981

    public int size() => nCount;

    /// <summary>Returns the first element, or the default value for an empty list.</summary>
    public T? front() => pHeader.m_value;

    public T? back() => pEnd.m_pLast!.m_value;

    public CFastListNode front_ptr() => pHeader;

    /// <summary>Returns the sentinel node behind the last element.</summary>
    public CFastListNode back_ptr() => pEnd;

    public iterator begin() => new(pHeader);

    public iterator end() => pEndItera;

    public void push_back(T value) => push_back(new CFastListNode { m_value = value });

    public void push_back(CFastListNode pNode)
    {
        var last = nCount == 0 ? null : pEnd.m_pLast;
        if (last is null) pHeader = pNode;
        else last.m_pNext = pNode;
        pNode.m_pLast = last;
        pNode.m_pNext = pEnd;
        pEnd.m_pLast = pNode;
        nCount++;
    }

    public void pop_front()
    {
        if (nCount > 0) Unlink(pHeader);
    }

    public void pop_back()
    {
        if (nCount > 0) Unlink(pEnd.m_pLast!);
    }

    /// <summary>Removes the element at a position. Its node loses its links, so advance the iterator before the call.</summary>
    public void erase(iterator itWhere)
    {
        if (itWhere != pEndItera) Unlink(itWhere.m_pNode);
    }

    public void clear()
    {
        while (nCount > 0) Unlink(pHeader);
    }

    /// <summary>Swaps the contents of two lists in constant time.</summary>
    public void swap(CFastList<T> other)
    {
        (pHeader, other.pHeader) = (other.pHeader, pHeader);
        (pEnd, other.pEnd) = (other.pEnd, pEnd);
        (pEndItera, other.pEndItera) = (other.pEndItera, pEndItera);
        (nCount, other.nCount) = (other.nCount, nCount);
    }

    /// <summary>Removes a node and clears its links.</summary>
    private void Unlink(CFastListNode node)
    {
        var (before, after) = (node.m_pLast, node.m_pNext!);
        if (before is null) pHeader = after;
        else before.m_pNext = after;
        // The sentinel of an empty list is its own predecessor.
        after.m_pLast = before is null && after == pEnd ? pEnd : before;
        node.m_pLast = node.m_pNext = null;
        nCount--;
    }
}
