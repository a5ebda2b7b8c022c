using System.Buffers;
using System.Runtime.CompilerServices;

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
        T[] spare = ArrayPool<T>.Shared.Rent(slots.Length / 2);
        SortParts(slots, spare, comparer);
        ArrayPool<T>.Shared.Return(spare, clearArray: RuntimeHelpers.IsReferenceOrContainsReferences<T>());
        return true;
    }

    private static bool IsSorted<T>(ReadOnlySpan<T> slots, Comparison<T> comparer)
    {
        for (int i = 1; i < slots.Length; i++)
            if (comparer(slots[i - 1], slots[i]) > 0) return false;
        return true;
    }

    private static void SortParts<T>(Span<T> slots, Span<T> spare, Comparison<T> comparer)
    {
        if (slots.Length < 2) return;
        int middle = slots.Length / 2;
        SortParts(slots[..middle], spare, comparer);
        SortParts(slots[middle..], spare, comparer);

        // Merging never writes over what the second half still has to give.
        var first = spare[..middle];
        slots[..middle].CopyTo(first);
        for (int left = 0, right = middle, into = 0; left < first.Length; into++)
        {
            bool takeRight = right < slots.Length && comparer(first[left], slots[right]) > 0;
            slots[into] = takeRight ? slots[right++] : first[left++];
        }
    }
}
