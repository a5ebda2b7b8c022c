using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace Framework;

/// <summary>A dictionary with a built-in cursor. Iterating with it allocates nothing, and the dictionary may change meanwhile.</summary>
/// <remarks>The cursor follows the order of the slots. An entry keeps its slot until it is removed; the slot freed last is reused first.</remarks>
public sealed partial class Map<TKey, TValue> : IDictionary<TKey, TValue> where TKey : notnull
{
    private const int INITIAL_SIZE = 10;

    /// <summary>The slot index of each key.</summary>
    private readonly Dictionary<TKey, int> table;
    private readonly List<Slot> slots;
    private readonly Stack<int> emptySlots = [];

    /// <summary>Incremented by every change, which invalidates all enumerators.</summary>
    private int generation;

    public Map() : this(INITIAL_SIZE)
    {
    }

    public Map(IEqualityComparer<TKey>? comparer) : this(INITIAL_SIZE, comparer)
    {
    }

    public Map(int capacity, IEqualityComparer<TKey>? comparer = null)
    {
        table = new Dictionary<TKey, int>(capacity, comparer);
        slots = new List<Slot>(capacity);
    }

    public Map(IDictionary<TKey, TValue> mapContainer, IEqualityComparer<TKey>? comparer = null) : this(mapContainer.Count, comparer)
    {
        foreach (var (key, value) in mapContainer) Add(key, value);
    }

    public Map(IList<TKey> keyList, IList<TValue> valList) : this(keyList.Count)
    {
        if (keyList.Count != valList.Count) throw new ArgumentException("Key of the number not equal to value of the number");
        for (int i = 0; i < keyList.Count; i++) Add(keyList[i], valList[i]);
    }

    /// <summary>An entry, or a free slot (the default value).</summary>
    private readonly record struct Slot(TKey Key, TValue Value, bool IsUsed = true);

    public int Count => table.Count;

    public IEqualityComparer<TKey> Comparer => table.Comparer;

    public bool IsReadOnly => false;

    // ---- Entries ---------------------------------------------------------------------------------------------

    public TValue this[TKey key]
    {
        get => slots[table[key]].Value;
        set
        {
            if (table.TryGetValue(key, out int slot)) slots[slot] = slots[slot] with { Value = value };
            else Insert(key, value);
            generation++;
        }
    }

    public void Add(TKey key, TValue value)
    {
        if (table.ContainsKey(key)) throw new ArgumentException("An element with the same key already exists in the mapContainer.");
        Insert(key, value);
        generation++;
    }

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value)
    {
        bool found = table.TryGetValue(key, out int slot);
        value = found ? slots[slot].Value : default;
        return found;
    }

    public bool ContainsKey(TKey key) => table.ContainsKey(key);

    public bool ContainsValue(TValue value) =>
        slots.Exists(slot => slot.IsUsed && EqualityComparer<TValue>.Default.Equals(slot.Value, value));

    public bool Remove(TKey key)
    {
        if (!table.Remove(key, out int slot)) return false;
        slots[slot] = default;
        emptySlots.Push(slot);
        generation++;
        return true;
    }

    /// <summary>Removes all entries and keeps the allocated storage.</summary>
    public void Clear()
    {
        table.Clear();
        slots.Clear();
        emptySlots.Clear();
        generation++;
    }

    /// <summary>Removes all entries and sets the capacity.</summary>
    public void Reset(int size)
    {
        Clear();
        table.TrimExcess(size);
        table.EnsureCapacity(size);
        slots.Capacity = size;
    }

    private void Insert(TKey key, TValue value)
    {
        var entry = new Slot(key, value);
        if (emptySlots.TryPop(out int slot))
        {
            slots[slot] = entry;
        }
        else
        {
            slot = slots.Count;
            slots.Add(entry);
        }

        table.Add(key, slot);
    }

    // ---- As a collection of pairs ----------------------------------------------------------------------------

    ICollection<TKey> IDictionary<TKey, TValue>.Keys => Keys;

    ICollection<TValue> IDictionary<TKey, TValue>.Values => Values;

    void ICollection<KeyValuePair<TKey, TValue>>.Add(KeyValuePair<TKey, TValue> pair) => Add(pair.Key, pair.Value);

    bool ICollection<KeyValuePair<TKey, TValue>>.Contains(KeyValuePair<TKey, TValue> pair) => ContainsKeyValuePair(pair);

    bool ICollection<KeyValuePair<TKey, TValue>>.Remove(KeyValuePair<TKey, TValue> pair) => ContainsKeyValuePair(pair) && Remove(pair.Key);

    public void CopyTo(KeyValuePair<TKey, TValue>[] array, int index)
    {
        CopyToCheck(array, index);
        foreach (var pair in this) array[index++] = pair;
    }

    IEnumerator<KeyValuePair<TKey, TValue>> IEnumerable<KeyValuePair<TKey, TValue>>.GetEnumerator() => GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private void CopyToCheck(Array array, int index)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(index);
        if (array.Length - index < Count) throw new ArgumentException("Destination array cannot hold the requested elements!");
    }

    private bool ContainsKeyValuePair(KeyValuePair<TKey, TValue> pair) =>
        TryGetValue(pair.Key, out var value) && EqualityComparer<TValue>.Default.Equals(value, pair.Value);
}
