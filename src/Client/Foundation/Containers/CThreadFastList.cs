namespace Framework;

/// <summary>Takes things from any thread, and hands all of them to one at once.</summary>
public sealed class CThreadFastList<T>
{
    private readonly Lock gate = new();
    private readonly CFastList<T> list = new();

    /// <param name="nMaxCount">How many may wait; more are dropped. 0 for any number.</param>
    public void push_back(T value, int nMaxCount)
    {
        var node = new CFastList<T>.CFastListNode { m_value = value };
        lock (gate)
        {
            if (nMaxCount <= 0 || list.size() < nMaxCount) list.push_back(node);
        }
    }

    /// <summary>Puts all that waits into the caller's list, in order. What the list held is dropped.</summary>
    public void pop_list(CFastList<T> sList)
    {
        sList.clear();
        lock (gate) list.swap(sList);
    }
}
