namespace Framework;

/// <summary>A list that exposes its storage array, and keeps it when cleared.</summary>
/// <remarks>Indexes are checked against the storage, not against the size: spare slots can be read and written.</remarks>
public sealed class BetterList<T>
{
    private const int FirstCapacity = 32;

    /// <summary>The storage; null while none is allocated, as on a new list.</summary>
    public T[]? buffer;

    /// <summary>The number of elements in use.</summary>
    public int size;

    /// <summary>Compares two elements with an extra parameter. A negative result orders the first before the second.</summary>
    public delegate int custom_compare<P>(T p1, T p2, P param);

    internal T this[int i]
    {
        get => Storage[i];
        set => Storage[i] = value;
    }

    private T[] Storage => buffer ?? [];

    private Span<T> Used => buffer.AsSpan(0, size);

    /// <summary>Enumerates the elements, including those added meanwhile.</summary>
    public IEnumerator<T> GetEnumerator()
    {
        for (int i = 0; i < size; i++) yield return buffer![i];
    }

    // ---- Storage ---------------------------------------------------------------------------------------------

    /// <summary>Ensures a capacity of <paramref name="nSize"/> elements, and allocates no more than that.</summary>
    public void PreAllocate(int nSize)
    {
        if (buffer is null || buffer.Length < nSize) Resize(Math.Max(0, nSize));
    }

    public void CleanPreWrite(int nSize)
    {
        size = 0;
        PreAllocate(nSize);
    }

    /// <summary>Sets the size to 0. The storage keeps its references to the elements.</summary>
    public void Clear() => size = 0;

    public void ClearAnSetNull()
    {
        Used.Clear();
        size = 0;
    }

    public void Release()
    {
        size = 0;
        buffer = null;
    }

    /// <summary>Trims the storage to the size and returns the storage itself, not a copy. Null for an empty list.</summary>
    public T[]? ToArray()
    {
        Trim();
        return buffer;
    }

    // ---- Elements --------------------------------------------------------------------------------------------

    public void Add(T item)
    {
        if (size == Storage.Length) AllocateMore();
        buffer![size++] = item;
    }

    /// <summary>Inserts an item at an index, or at the end if the index lies beyond. Throws if it is negative.</summary>
    public void Insert(int index, T item)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(index);
        if (size == Storage.Length) AllocateMore();
        size++;
        Slots.Insert(Used, Math.Min(index, size - 1), item);
    }

    public bool Contains(T item) => IndexOf(item) >= 0;

    public bool Remove(T item)
    {
        int index = IndexOf(item);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }

    public void RemoveAt(int index) => RemoveAt(index, 1);

    public void RemoveAt(int index, int nCount)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(index);
        if (index >= size || nCount <= 0) return;
        nCount = Math.Min(nCount, size - index);
        Slots.Remove(Used, index, nCount);
        size -= nCount;
    }

    /// <summary>Removes and returns the last element. Returns the default value for an empty list.</summary>
    public T? Pop()
    {
        if (size == 0) return default;
        var last = buffer![size - 1];
        RemoveAt(size - 1);
        return last;
    }

    /// <summary>Sets the first element equal to an item to the default value, without moving others. Returns false if there is none.</summary>
    public bool SetItemNull(T item)
    {
        int index = IndexOf(item);
        if (index >= 0) buffer![index] = default!;
        return index >= 0;
    }

    /// <summary>Removes all elements that equal the default value, such as those that <see cref="SetItemNull"/> left.</summary>
    public void ClearNullItem()
    {
        int kept = 0;
        foreach (var item in Used)
            if (!EqualityComparer<T>.Default.Equals(item, default)) buffer![kept++] = item;
        Used[kept..].Clear();
        size = kept;
    }

    // ---- Order -----------------------------------------------------------------------------------------------

    public void Reverse() => Used.Reverse();

    /// <summary>Sorts the elements; equal ones keep their order. Returns false if they were sorted already.</summary>
    public bool Sort(Comparison<T> comparer) => Slots.Sort(Used, comparer);

    public bool Sort<P>(custom_compare<P> comparer, P param) => Slots.Sort(Used, (a, b) => comparer(a, b, param));

    private int IndexOf(T item) => Array.IndexOf(Storage, item, 0, size);

    private void AllocateMore() => Resize(Math.Max(Storage.Length * 2, FirstCapacity));

    private void Trim()
    {
        if (size == 0) buffer = null;
        else if (size < buffer!.Length) Resize(size);
    }

    private void Resize(int capacity)
    {
        var resized = new T[capacity];
        Used.CopyTo(resized);
        buffer = resized;
    }
}
