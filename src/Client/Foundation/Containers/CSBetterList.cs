using System.Runtime.InteropServices;

namespace Framework;

/// <summary>A list that is emptied and refilled over and over without letting go of its storage.</summary>
/// <remarks>
/// Slots beyond the count are spare: they keep what they held until something new goes in, and can be read and written by index.
/// </remarks>
public sealed class CSBetterList<T>
{
    /// <summary>The storage; its own count is the number of slots.</summary>
    public List<T> buffer = [];

    /// <summary>The number of elements in use.</summary>
    public int size;

    /// <summary>Above 0 when the first belongs behind the second.</summary>
    public delegate int CompareFunc(T left, T right);

    /// <summary>Whether an element matches what the caller looks for.</summary>
    public delegate bool CompareFunc_2(T t, object obj);

    public int Count => size;

    internal T this[int i]
    {
        get => buffer[i];
        set => buffer[i] = value;
    }

    private Span<T> Used => CollectionsMarshal.AsSpan(buffer)[..size];

    /// <summary>Walks the elements, those too that are added on the way.</summary>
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

    /// <summary>Puts an item into a spare slot; there has to be one.</summary>
    public void AddFixed(T item)
    {
        buffer[size] = item;
        size++;
    }

    /// <summary>Adds so many empty elements, unless there are as many slots already.</summary>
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

    /// <summary>Puts an item before the one at an index, or at the end when there is none.</summary>
    public void Insert(int index, T item)
    {
        bool inside = (uint)index < (uint)size;
        Add(item);
        if (inside) Slots.Insert(Used, index, item);
    }

    /// <summary>Puts all elements of another list before the one at an index, in their order.</summary>
    public void Insert(int index, CSBetterList<T>? list)
    {
        if ((uint)index > (uint)size) index = size;
        for (int i = 0; i < list?.size; i++) Insert(index + i, list[i]);
    }

    /// <summary>Forgets the elements; the storage goes on holding them.</summary>
    public void Clear() => size = 0;

    /// <summary>Drops the elements with their slots.</summary>
    public void Release()
    {
        size = 0;
        buffer.Clear();
    }

    // ---- Taking out ------------------------------------------------------------------------------------------

    public bool Remove(T item)
    {
        int index = IndexOf(item);
        RemoveAt(index);
        return index >= 0;
    }

    /// <summary>Removes an item and leaves it in the slot that becomes spare.</summary>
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

    /// <summary>Cuts the list off at an index. The rest stays in its slots.</summary>
    public void RemoveRange(int startIndex) => size = Math.Min(size, Math.Max(0, startIndex));

    /// <summary>Takes the last element off; nothing from an empty list.</summary>
    public T? Pop()
    {
        if (size == 0) return default;
        var last = buffer[size - 1];
        RemoveAt(size - 1);
        return last;
    }

    // ---- Spare slots -----------------------------------------------------------------------------------------

    /// <summary>What the first spare slot holds, or nothing.</summary>
    public T? GetUselessData() => size < buffer.Count ? buffer[size] : default;

    /// <summary>Gives nothing: what can be used again is handed out by <see cref="GetUselessData"/>.</summary>
    public T? PoolItem() => default;

    // ---- Order -----------------------------------------------------------------------------------------------

    public void Reverse() => Used.Reverse();

    public void MoveToFront(int index) => Move(index, 0);

    public void MoveToBack(int index) => Move(index, size - 1);

    /// <summary>Sorts, and leaves equal elements in their order.</summary>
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

    /// <summary>Fills another list with all elements that match.</summary>
    public void FindAll(Predicate<T> match, CSBetterList<T> list)
    {
        list.Clear();
        foreach (var item in Used)
            if (match(item)) list.Add(item);
    }

    public void FindAll(CompareFunc_2 match, object obj, CSBetterList<T> list) => FindAll(item => match(item, obj), list);

    /// <summary>Fills another list with the elements of a range, as far as it lies within this one.</summary>
    public CSBetterList<T> GetRange(int startIndex, int count, CSBetterList<T> list)
    {
        list.Clear();
        int end = (int)Math.Min(size, (long)startIndex + count);
        for (int i = Math.Max(0, startIndex); i < end; i++) list.Add(buffer[i]);
        return list;
    }
}
