namespace Framework;

/// <summary>A dynamic array, to which <see cref="GrowSet"/> can also add elements beyond its end.</summary>
/// <remarks>Indexes are checked against the storage, not against the size: spare slots can be read and written.</remarks>
public sealed class CMyArray<T>
{
    private const int FirstCapacity = 16;

    private T[] pData = [];
    private int nLeng;

    /// <summary>Compares two elements with an extra parameter. A negative result orders the first before the second.</summary>
    public delegate int custom_compare<P>(T p1, T p2, P param);

    internal T this[int nIndex]
    {
        get => pData[nIndex];
        set => pData[nIndex] = value;
    }

    public T front => pData[0];

    public T back => pData[nLeng - 1];

    private Span<T> Used => pData.AsSpan(0, nLeng);

    public int size() => nLeng;

    public bool IsValid(int nIndex) => (uint)nIndex < (uint)nLeng;

    public T Get(int nIndex) => pData[nIndex];

    public void Set(int nIndex, T value) => pData[nIndex] = value;

    // ---- Storage ---------------------------------------------------------------------------------------------

    /// <summary>Ensures a capacity of <paramref name="nSize"/> elements, and allocates no more than that. Always returns true.</summary>
    public bool reserve(int nSize)
    {
        if (pData.Length >= nSize) return true;
        var grown = new T[nSize];
        Used.CopyTo(grown);
        pData = grown;
        return true;
    }

    /// <summary>Removes the elements and releases the storage.</summary>
    public void Clear()
    {
        pData = [];
        nLeng = 0;
    }

    /// <summary>Sets the size to 0. The storage keeps its references to the elements.</summary>
    public void FastClear() => nLeng = 0;

    public void ClearAnSetNull()
    {
        Used.Clear();
        nLeng = 0;
    }

    /// <summary>Returns a copy of the elements; null if there are none.</summary>
    public T[]? ToArray() => nLeng == 0 ? null : Used.ToArray();

    // ---- Elements --------------------------------------------------------------------------------------------

    public void push_back(T value) => Insert(nLeng, value);

    public void push_front(T value) => Insert(0, value);

    public void pop_front() => Remove(0);

    public void pop_back() => Remove(nLeng - 1);

    public void Remove(int nIndex)
    {
        if (!IsValid(nIndex)) return;
        Slots.Remove(Used, nIndex);
        nLeng--;
    }

    /// <summary>
    /// Sets an element. The array grows if the index is beyond its end. Ignores a negative index. After <see cref="FastClear"/>, the added slots
    /// before the index may contain old elements.
    /// </summary>
    public void GrowSet(int nIndex, T value)
    {
        if (nIndex < 0) return;
        reserve(nIndex + 1);
        nLeng = Math.Max(nLeng, nIndex + 1);
        pData[nIndex] = value;
    }

    /// <summary>
    /// Returns the index of the first element from <paramref name="nIndex"/> on that has the default value; the size if there is none.
    /// </summary>
    public int FindNextNull(int nIndex)
    {
        int found = nIndex < nLeng ? Array.IndexOf(pData, default!, nIndex, nLeng - nIndex) : -1;
        return found < 0 ? nLeng : found;
    }

    // ---- Order -----------------------------------------------------------------------------------------------

    /// <summary>Sorts the elements; equal ones keep their order. Returns false if they were sorted already.</summary>
    public bool Sort(Comparison<T> comparer) => Slots.Sort(Used, comparer);

    public bool Sort<P>(custom_compare<P> comparer, P param) => Slots.Sort(Used, (a, b) => comparer(a, b, param));

    private void Insert(int index, T value)
    {
        if (nLeng == pData.Length) reserve(Math.Max(pData.Length * 2, FirstCapacity));
        nLeng++;
        Slots.Insert(Used, index, value);
    }
}
