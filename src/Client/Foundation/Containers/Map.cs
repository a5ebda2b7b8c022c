using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace Framework;

/// <summary>A dictionary that can also be walked by a cursor of its own, which makes nothing and survives changes on the way.</summary>
/// <remarks>
/// Keys and values lie in slots, and the hash table only links slots into chains. An entry keeps its slot for as long as it
/// stays, also when the table grows; a slot that becomes free is the next to be filled. The cursor goes by slots.
/// </remarks>
public sealed partial class Map<TKey, TValue> : IDictionary<TKey, TValue> where TKey : notnull
{
    private const int INITIAL_SIZE = 10;
    private const float DEFAULT_LOAD_FACTOR = 0.9f;
    private const int NO_SLOT = -1;

    /// <summary>Set in the hash of every slot that holds an entry, so that 0 means none.</summary>
    private const int HASH_FLAG = int.MinValue;

    private readonly IEqualityComparer<TKey> hcp;

    /// <summary>For each bucket, the first slot of its chain plus 1; 0 for an empty one.</summary>
    private int[] table;
    private Link[] linkSlots;
    private TKey[] keySlots;
    private TValue[] valueSlots;

    /// <summary>Slots from here on were never used.</summary>
    private int touchedSlots;

    /// <summary>The slot that became free last. Each free slot leads to the one before.</summary>
    private int emptySlot;

    private int count;
    private int threshold;

    /// <summary>Grows with every change, which ends all enumerators.</summary>
    private int generation;

    public Map() : this(INITIAL_SIZE)
    {
    }

    public Map(IEqualityComparer<TKey>? comparer) : this(INITIAL_SIZE, comparer)
    {
    }

    public Map(int capacity, IEqualityComparer<TKey>? comparer = null)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(capacity);
        hcp = comparer ?? EqualityComparer<TKey>.Default;
        InitArrays((int)(capacity / DEFAULT_LOAD_FACTOR) + 1);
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

    /// <summary>What is known of a slot beside its key and value.</summary>
    private struct Link
    {
        /// <summary>The key's hash with <see cref="HASH_FLAG"/>, or 0 in a free slot.</summary>
        public int HashCode;

        /// <summary>The next slot of the bucket's chain, or of the free ones; -1 after the last.</summary>
        public int Next;
    }

    public int Count => count;

    public IEqualityComparer<TKey> Comparer => hcp;

    public bool IsReadOnly => false;

    // ---- Entries ---------------------------------------------------------------------------------------------

    public TValue this[TKey key]
    {
        get => TryGetValue(key, out var value) ? value : throw new KeyNotFoundException($"There is no key {key}.");
        set
        {
            int slot = Find(key, out int mark, out int before);
            if (slot == NO_SLOT)
            {
                Insert(key, value, mark);
                return;
            }

            // What was just set is the first to be found.
            if (before != NO_SLOT)
            {
                linkSlots[before].Next = linkSlots[slot].Next;
                LinkFirst(slot, BucketOf(mark));
            }

            valueSlots[slot] = value;
            generation++;
        }
    }

    public void Add(TKey key, TValue value)
    {
        if (Find(key, out int mark, out _) != NO_SLOT)
            throw new ArgumentException("An element with the same key already exists in the mapContainer.");
        Insert(key, value, mark);
    }

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value)
    {
        int slot = Find(key, out _, out _);
        value = slot == NO_SLOT ? default : valueSlots[slot];
        return slot != NO_SLOT;
    }

    public bool ContainsKey(TKey key) => Find(key, out _, out _) != NO_SLOT;

    public bool ContainsValue(TValue value)
    {
        for (int slot = 0; slot < touchedSlots; slot++)
            if (IsUsed(slot) && EqualityComparer<TValue>.Default.Equals(valueSlots[slot], value)) return true;
        return false;
    }

    public bool Remove(TKey key)
    {
        int slot = Find(key, out int mark, out int before);
        if (slot == NO_SLOT) return false;
        if (before == NO_SLOT) table[BucketOf(mark)] = linkSlots[slot].Next + 1;
        else linkSlots[before].Next = linkSlots[slot].Next;

        linkSlots[slot] = new Link { Next = emptySlot };
        keySlots[slot] = default!;
        valueSlots[slot] = default!;
        emptySlot = slot;
        count--;
        generation++;
        return true;
    }

    /// <summary>Removes everything and keeps the storage.</summary>
    public void Clear()
    {
        Array.Clear(table);
        Array.Clear(linkSlots);
        Array.Clear(keySlots);
        Array.Clear(valueSlots);
        touchedSlots = count = 0;
        emptySlot = NO_SLOT;
        generation++;
    }

    /// <summary>Removes everything and makes a storage of exactly so many slots, one at least.</summary>
    public void Reset(int size)
    {
        Clear();
        InitArrays(Math.Max(1, size));
    }

    // ---- Slots -----------------------------------------------------------------------------------------------

    private bool IsUsed(int slot) => linkSlots[slot].HashCode != 0;

    private int BucketOf(int mark) => (mark & int.MaxValue) % table.Length;

    private int Find(TKey key, out int mark, out int before)
    {
        ArgumentNullException.ThrowIfNull(key);
        mark = hcp.GetHashCode(key) | HASH_FLAG;
        before = NO_SLOT;
        for (int slot = table[BucketOf(mark)] - 1; slot != NO_SLOT; slot = linkSlots[slot].Next)
        {
            if (linkSlots[slot].HashCode == mark && hcp.Equals(keySlots[slot], key)) return slot;
            before = slot;
        }

        return NO_SLOT;
    }

    private void Insert(TKey key, TValue value, int mark)
    {
        if (++count > threshold) Resize();
        int slot = emptySlot;
        if (slot == NO_SLOT) slot = touchedSlots++;
        else emptySlot = linkSlots[slot].Next;

        linkSlots[slot].HashCode = mark;
        keySlots[slot] = key;
        valueSlots[slot] = value;
        LinkFirst(slot, BucketOf(mark));
        generation++;
    }

    private void LinkFirst(int slot, int bucket)
    {
        linkSlots[slot].Next = table[bucket] - 1;
        table[bucket] = slot + 1;
    }

    [MemberNotNull(nameof(table), nameof(linkSlots), nameof(keySlots), nameof(valueSlots))]
    private void InitArrays(int size)
    {
        table = new int[size];
        linkSlots = new Link[size];
        keySlots = new TKey[size];
        valueSlots = new TValue[size];
        touchedSlots = 0;
        emptySlot = NO_SLOT;
        threshold = Math.Max(1, (int)(size * DEFAULT_LOAD_FACTOR));
    }

    /// <summary>Makes the storage about twice as long. No slot is free then, and all entries stay where they are.</summary>
    private void Resize()
    {
        int size = HashPrimeNumbers.ToPrime((table.Length * 2) + 1);
        table = new int[size];
        Array.Resize(ref linkSlots, size);
        Array.Resize(ref keySlots, size);
        Array.Resize(ref valueSlots, size);
        threshold = (int)(size * DEFAULT_LOAD_FACTOR);
        for (int slot = 0; slot < touchedSlots; slot++) LinkFirst(slot, BucketOf(linkSlots[slot].HashCode));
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
        if (array.Length - index < count) throw new ArgumentException("Destination array cannot hold the requested elements!");
    }

    private bool ContainsKeyValuePair(KeyValuePair<TKey, TValue> pair) =>
        TryGetValue(pair.Key, out var value) && EqualityComparer<TValue>.Default.Equals(value, pair.Value);
}
