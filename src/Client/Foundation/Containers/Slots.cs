namespace Framework;

/// <summary>Operations on list storage, shared by the list types of this folder.</summary>
internal static class Slots
{
    /// <summary>Inserts an item at an index. The elements from there on move up by one slot, over the last slot, which must be free.</summary>
    public static void Insert<T>(Span<T> slots, int index, T item)
    {
        slots[index..^1].CopyTo(slots[(index + 1)..]);
        slots[index] = item;
    }

    /// <summary>Removes elements, closes the gap, and sets the slots that become free at the end to the default value.</summary>
    public static void Remove<T>(Span<T> slots, int index, int count = 1)
    {
        slots[(index + count)..].CopyTo(slots[index..]);
        slots[^count..].Clear();
    }

    /// <summary>Sorts the elements; equal ones keep their order. Returns false if they were sorted already.</summary>
    public static bool Sort<T>(Span<T> slots, Comparison<T> comparer)
    {
        if (IsSorted(slots, comparer)) return false;
        T[] sorted = [.. slots.ToArray().Order(Comparer<T>.Create(comparer))];
        sorted.CopyTo(slots);
        return true;
    }

    private static bool IsSorted<T>(ReadOnlySpan<T> slots, Comparison<T> comparer)
    {
        for (int i = 1; i < slots.Length; i++)
            if (comparer(slots[i - 1], slots[i]) > 0) return false;
        return true;
    }
}
