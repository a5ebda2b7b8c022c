using System.Runtime.InteropServices;

namespace Framework;

/// <summary>A list that keeps its storage when cleared, for content that is refilled often.</summary>
/// <remarks>
/// Slots beyond the count are spare, and can be read and written by index. <see cref="Clear"/> and <see cref="RemoveRange"/> leave old elements
/// there; <see cref="Remove"/>, <see cref="RemoveAt"/> and <see cref="Pop"/> don't.
/// </remarks>
public sealed class CSBetterList<T>
{
    /// <summary>The elements, followed by spare slots.</summary>
    public List<T> buffer = [];

    /// <summary>The number of elements in use.</summary>
    public int size;

    /// <summary>Compares two elements. A positive result orders the first behind the second.</summary>
    public delegate int CompareFunc(T left, T right);

    /// <summary>Returns whether an element matches <paramref name="obj"/>, the argument that the caller passed to the search.</summary>
    public delegate bool CompareFunc_2(T t, object obj);

    public int Count => size;

    internal T this[int i]
    {
        get => buffer[i];
        set => buffer[i] = value;
    }

    private Span<T> Used => CollectionsMarshal.AsSpan(buffer)[..size];

    /// <summary>Enumerates the elements, including those added meanwhile.</summary>
    public IEnumerator<T> GetEnumerator()
    {
        for (int i = 0; i < size; i++) yield return buffer[i];
    }

    // ---- Filling and emptying --------------------------------------------------------------------------------

    public void Add(T item)
    {
        if (size == buffer.Count) buffer.Add(item);
        else buffer[size] = item;
        size++;
    }

    /// <summary>Adds an item without growing the storage. Throws if there is no spare slot.</summary>
    public void AddFixed(T item)
    {
        buffer[size] = item;
        size++;
    }

    /// <summary>Appends <paramref name="count"/> default values. Does nothing if the storage already has that many slots, used or spare.</summary>
    public void AddFixLength(int count)
    {
        if (count <= buffer.Count) return;
        for (int i = 0; i < count; i++) Add(default!);
    }

    public void AddRange(CSBetterList<T> list)
    {
        foreach (var item in list.Used) Add(item);
    }

    public void AddRange(List<T> list)
    {
        foreach (var item in list) Add(item);
    }

    /// <summary>Inserts an item at an index, or at the end if the index is out of range.</summary>
    public void Insert(int index, T item)
    {
        bool inside = (uint)index < (uint)size;
        Add(item);
        if (inside) Slots.Insert(Used, index, item);
    }

    /// <summary>Inserts all elements of another list (none for null) at an index, in their order; at the end if the index is out of range.</summary>
    public void Insert(int index, CSBetterList<T>? list)
    {
        if (list is null) return;
        if ((uint)index > (uint)size) index = size;
        // A copy, since a list can be inserted into itself.
        foreach (var item in list.Used.ToArray()) Insert(index++, item);
    }

    /// <summary>Sets the size to 0. The storage keeps its references to the elements.</summary>
    public void Clear() => size = 0;

    /// <summary>Removes all elements, also from the storage.</summary>
    public void Release()
    {
        size = 0;
        buffer.Clear();
    }

    // ---- Removing --------------------------------------------------------------------------------------------

    public bool Remove(T item)
    {
        int index = IndexOf(item);
        RemoveAt(index);
        return index >= 0;
    }

    /// <summary>Removes an item, but keeps it for reuse: <see cref="GetUselessData"/> returns it. Returns false when it isn't found.</summary>
    public bool RemoveWithNotSetDefault(T item)
    {
        bool removed = Remove(item);
        if (removed) buffer[size] = item;
        return removed;
    }

    public void RemoveAt(int index)
    {
        if ((uint)index >= (uint)size) return;
        Slots.Remove(Used, index);
        size--;
    }

    /// <summary>Removes all elements from an index on. The storage keeps its references to them.</summary>
    public void RemoveRange(int startIndex) => size = Math.Min(size, Math.Max(0, startIndex));

    /// <summary>Removes and returns the last element. Returns the default value for an empty list.</summary>
    public T? Pop()
    {
        if (size == 0) return default;
        var last = buffer[size - 1];
        RemoveAt(size - 1);
        return last;
    }

    // ---- Spare slots -----------------------------------------------------------------------------------------

    /// <summary>Returns the old element in the first spare slot for reuse; the default value if there is no spare slot.</summary>
    public T? GetUselessData() => size < buffer.Count ? buffer[size] : default;

    /// <summary>Always returns the default value: elements for reuse come from <see cref="GetUselessData"/>.</summary>
    public T? PoolItem() => default;

    // ---- Order -----------------------------------------------------------------------------------------------

    public void Reverse() => Used.Reverse();

    public void MoveToFront(int index) => Move(index, 0);

    public void MoveToBack(int index) => Move(index, size - 1);

    /// <summary>Sorts the elements; equal ones keep their order.</summary>
    public void Sort(CompareFunc comparer) => Slots.Sort(Used, new Comparison<T>(comparer));

    private void Move(int from, int to)
    {
        if ((uint)from >= (uint)size) return;
        var item = buffer[from];
        Slots.Remove(Used, from);
        Slots.Insert(Used, to, item);
    }

    // ---- Searching -------------------------------------------------------------------------------------------

    public int IndexOf(T item) => buffer.IndexOf(item, 0, size);

    public bool Contains(T item) => IndexOf(item) >= 0;

    public bool Contains(T item, ref int index)
    {
        index = IndexOf(item);
        return index >= 0;
    }

    public T? Find(Predicate<T> match)
    {
        foreach (var item in Used)
            if (match(item)) return item;
        return default;
    }

    public T? Find(CompareFunc_2 match, object obj) => Find(item => match(item, obj));

    /// <summary>Replaces the content of another list by all elements that match.</summary>
    public void FindAll(Predicate<T> match, CSBetterList<T> list)
    {
        list.Clear();
        foreach (var item in Used)
            if (match(item)) list.Add(item);
    }

    public void FindAll(CompareFunc_2 match, object obj, CSBetterList<T> list) => FindAll(item => match(item, obj), list);

    /// <summary>Copies a range to another list, whose old content is removed, and returns that list. Skips indices that don't exist.</summary>
    public CSBetterList<T> GetRange(int startIndex, int count, CSBetterList<T> list)
    {
        list.Clear();
        int end = (int)Math.Min(size, (long)startIndex + count);
        for (int i = Math.Max(0, startIndex); i < end; i++) list.Add(buffer[i]);
        return list;
    }
}
