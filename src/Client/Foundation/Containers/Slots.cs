namespace Framework;

/// <summary>What the lists of this folder do to the elements in their storage.</summary>
internal static class Slots
{
    /// <summary>Moves the elements from an index on up by one slot, over the last one, and puts an item in the gap.</summary>
    public static void Insert<T>(Span<T> slots, int index, T item)
    {
        slots[index..^1].CopyTo(slots[(index + 1)..]);
        slots[index] = item;
    }

    /// <summary>Closes the gap that removed elements leave, and empties the slots that become free at the end.</summary>
    public static void Remove<T>(Span<T> slots, int index, int count = 1)
    {
        slots[(index + count)..].CopyTo(slots[index..]);
        slots[^count..].Clear();
    }

    /// <summary>Sorts, and leaves equal elements in their order. False when they were sorted already.</summary>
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
