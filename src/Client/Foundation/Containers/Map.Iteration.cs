using System.Collections;

namespace Framework;

// Iteration over the entries: by the map's own cursor, or by enumerators, which the next change invalidates.
public sealed partial class Map<TKey, TValue>
{
    private const int NO_SLOT = -1;

    private int iteratorIndex = NO_SLOT;
    private bool iteratorState;

    // ---- The cursor ------------------------------------------------------------------------------------------

    /// <summary>The key at the cursor; the default value if its entry has been removed. Throws before the first and after the last entry.</summary>
    public TKey Key => CheckCursor(nameof(Key)).Key;

    public TValue Value => CheckCursor(nameof(Value)).Value;

    /// <summary>Moves the cursor before the first entry. A map has only one cursor, so iterations can't be nested.</summary>
    public void Begin()
    {
        iteratorIndex = NO_SLOT;
        iteratorState = true;
    }

    /// <summary>Moves the cursor to the next entry; the map may have changed meanwhile. Returns false after the last entry.</summary>
    public bool Next()
    {
        iteratorIndex = NextUsed(iteratorIndex + 1);
        if (iteratorIndex == NO_SLOT) iteratorState = false;
        return iteratorIndex != NO_SLOT;
    }

    /// <summary>Returns the value at an index (from 0) in cursor order, or the default value if there are fewer. Moves the cursor.</summary>
    public TValue? GetIndex(int index)
    {
        Begin();
        for (int i = 0; i < Count && Next(); i++)
            if (i == index) return Value;
        return default;
    }

    private Slot CheckCursor(string name)
    {
        if (!iteratorState) throw new InvalidOperationException($"{name} must access in iterator");
        return (uint)iteratorIndex < (uint)slots.Count ? slots[iteratorIndex] : throw new IndexOutOfRangeException("iterator invalid");
    }

    private int NextUsed(int slot)
    {
        while (slot < slots.Count && !slots[slot].IsUsed) slot++;
        return slot < slots.Count ? slot : NO_SLOT;
    }

    // ---- Enumerators -----------------------------------------------------------------------------------------

    public Enumerator GetEnumerator() => new(this);

    /// <summary>Enumerates the entries. Throws if the map has changed since the enumerator was created.</summary>
    public struct Enumerator : IEnumerator<KeyValuePair<TKey, TValue>>
    {
        private readonly Map<TKey, TValue> mapContainer;
        private readonly int stamp;
        private int slot = NO_SLOT;
        private bool isOver;

        internal Enumerator(Map<TKey, TValue> map) => (mapContainer, stamp) = (map, map.generation);

        public KeyValuePair<TKey, TValue> Current { get; private set; }

        readonly object IEnumerator.Current => Current;

        public bool MoveNext()
        {
            VerifyState();
            if (isOver) return false;
            slot = mapContainer.NextUsed(slot + 1);
            isOver = slot == NO_SLOT;
            Current = isOver ? default : new(mapContainer.slots[slot].Key, mapContainer.slots[slot].Value);
            return !isOver;
        }

        public void Reset()
        {
            VerifyState();
            slot = NO_SLOT;
            isOver = false;
        }

        public readonly void Dispose()
        {
        }

        private readonly void VerifyState()
        {
            if (mapContainer.generation != stamp) throw new InvalidOperationException("out of sync");
        }
    }

    // ---- Keys and values alone -------------------------------------------------------------------------------

    public KeyCollection Keys => new(this);

    public ValueCollection Values => new(this);

    /// <summary>A live, read-only view of a map's keys.</summary>
    public sealed class KeyCollection(Map<TKey, TValue> mapContainer) : View<TKey>(mapContainer)
    {
        public override bool Contains(TKey item) => map.ContainsKey(item);

        protected override TKey Pick(KeyValuePair<TKey, TValue> pair) => pair.Key;
    }

    /// <summary>A live, read-only view of a map's values.</summary>
    public sealed class ValueCollection(Map<TKey, TValue> mapContainer) : View<TValue>(mapContainer)
    {
        public override bool Contains(TValue item) => map.ContainsValue(item);

        protected override TValue Pick(KeyValuePair<TKey, TValue> pair) => pair.Value;
    }

    /// <summary>A live, read-only view of a map's keys or values.</summary>
    public abstract class View<T>(Map<TKey, TValue> mapContainer) : ICollection<T>
    {
        private protected readonly Map<TKey, TValue> map = mapContainer;

        public int Count => map.Count;

        public bool IsReadOnly => true;

        public abstract bool Contains(T item);

        public IEnumerator<T> GetEnumerator()
        {
            foreach (var pair in map) yield return Pick(pair);
        }

        IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

        public void CopyTo(T[] array, int index)
        {
            map.CopyToCheck(array, index);
            foreach (var item in this) array[index++] = item;
        }

        void ICollection<T>.Add(T item) => throw ReadOnly();

        void ICollection<T>.Clear() => throw ReadOnly();

        bool ICollection<T>.Remove(T item) => throw ReadOnly();

        protected abstract T Pick(KeyValuePair<TKey, TValue> pair);

        private static NotSupportedException ReadOnly() => new("this is a read-only collection");
    }
}
