namespace Framework;

/// <summary>An array that grows when something is put behind its end.</summary>
/// <remarks>Indexes are checked against the storage, not against the size: spare slots can be read and written.</remarks>
public sealed class CMyArray<T>
{
    private const int FirstCapacity = 16;

    private T[] m_pData = [];
    private int m_nLeng;

    /// <summary>Compares with the help of one more value; below 0 puts the first before the second.</summary>
    public delegate int custom_compare<P>(T p1, T p2, P param);

    public T this[int nIndex]
    {
        get => m_pData[nIndex];
        set => m_pData[nIndex] = value;
    }

    public T front => m_pData[0];

    public T back => m_pData[m_nLeng - 1];

    private Span<T> Used => m_pData.AsSpan(0, m_nLeng);

    public int size() => m_nLeng;

    public bool IsValid(int nIndex) => (uint)nIndex < (uint)m_nLeng;

    public T Get(int nIndex) => m_pData[nIndex];

    public void Set(int nIndex, T value) => m_pData[nIndex] = value;

    // ---- Storage ---------------------------------------------------------------------------------------------

    /// <summary>Makes room for exactly so many elements, unless there is as much already.</summary>
    public bool reserve(int nSize)
    {
        if (m_pData.Length >= nSize) return true;
        var grown = new T[nSize];
        Used.CopyTo(grown);
        m_pData = grown;
        return true;
    }

    /// <summary>Drops the elements with their storage.</summary>
    public void Clear()
    {
        m_pData = [];
        m_nLeng = 0;
    }

    /// <summary>Forgets the elements; the storage goes on holding them.</summary>
    public void FastClear() => m_nLeng = 0;

    public void ClearAnSetNull()
    {
        Used.Clear();
        m_nLeng = 0;
    }

    /// <summary>A copy of the elements; null when there are none.</summary>
    public T[]? ToArray() => m_nLeng == 0 ? null : Used.ToArray();

    // ---- Elements --------------------------------------------------------------------------------------------

    public void push_back(T value) => Insert(m_nLeng, value);

    public void push_front(T value) => Insert(0, value);

    public void pop_front() => Remove(0);

    public void pop_back() => Remove(m_nLeng - 1);

    public void Remove(int nIndex)
    {
        if (!IsValid(nIndex)) return;
        Slots.Remove(Used, nIndex);
        m_nLeng--;
    }

    /// <summary>Sets an element, and makes the array long enough for it.</summary>
    public void GrowSet(int nIndex, T value)
    {
        if (nIndex < 0) return;
        reserve(nIndex + 1);
        m_nLeng = Math.Max(m_nLeng, nIndex + 1);
        m_pData[nIndex] = value;
    }

    /// <summary>The first empty slot from an index on, or else the size.</summary>
    public int FindNextNull(int nIndex)
    {
        int found = nIndex < m_nLeng ? Array.IndexOf(m_pData, default!, nIndex, m_nLeng - nIndex) : -1;
        return found < 0 ? m_nLeng : found;
    }

    // ---- Order -----------------------------------------------------------------------------------------------

    /// <summary>Sorts, and leaves equal elements in their order. False when they were sorted already.</summary>
    public bool Sort(Comparison<T> comparer) => Slots.Sort(Used, comparer);

    public bool Sort<P>(custom_compare<P> comparer, P param) => Slots.Sort(Used, (a, b) => comparer(a, b, param));

    private void Insert(int index, T value)
    {
        if (m_nLeng == m_pData.Length) reserve(Math.Max(m_pData.Length * 2, FirstCapacity));
        m_nLeng++;
        Slots.Insert(Used, index, value);
    }
}
