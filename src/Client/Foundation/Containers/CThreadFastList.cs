namespace Framework;

/// <summary>A thread-safe queue: any thread adds elements, and the consumer takes all of them at once.</summary>
public sealed class CThreadFastList<T>
{
    private readonly Lock gate = new();
    private readonly CFastList<T> list = new();

    /// <param name="nMaxCount">The maximum length of the queue; further elements are dropped. 0 for no limit.</param>
    public void push_back(T value, int nMaxCount)
    {
        var node = new CFastList<T>.CFastListNode { m_value = value };
        lock (gate)
        {
            if (nMaxCount <= 0 || list.size() < nMaxCount) list.push_back(node);
        }
    }

    /// <summary>Moves all queued elements into the caller's list, in order. The list's previous content is dropped.</summary>
    public void pop_list(CFastList<T> sList)
    {
        sList.clear();
        lock (gate) list.swap(sList);
    }
}
