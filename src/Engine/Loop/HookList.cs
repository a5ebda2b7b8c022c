using System.Diagnostics;

namespace Engine.Loop;

/// <summary>The enabled behaviours that override one hook, sorted by the order of their type, then from old to new.</summary>
/// <remarks>Can be changed while it runs: a removed behaviour is no longer called, an added one only if its turn is still ahead.</remarks>
internal sealed class HookList(string name)
{
    private struct Entry
    {
        public long Key;
        [BareReference] public Behaviour? Behaviour;
    }

    private Entry[] entries = new Entry[64];
    private int count;
    private int emptySlots;
    private int current = -1;

    public void Add(Behaviour behaviour, int order)
    {
        long key = KeyOf(behaviour, order);
        int index = Find(key);
        if (index < count && entries[index].Key == key)
        {
            // It was removed and added again before its empty slot was compacted.
            if (entries[index].Behaviour is null) emptySlots--;
            entries[index].Behaviour = behaviour;
            return;
        }

        if (count == entries.Length) Array.Resize(ref entries, count * 2);
        Array.Copy(entries, index, entries, index + 1, count - index);
        entries[index] = new Entry { Key = key, Behaviour = behaviour };
        count++;
        Debug.Assert((index == 0 || entries[index - 1].Key < key) && (index == count - 1 || key < entries[index + 1].Key), "The entries are sorted.");
        if (index <= current) current++;
    }

    public void Remove(Behaviour behaviour, int order)
    {
        long key = KeyOf(behaviour, order);
        int index = Find(key);
        if (index == count || entries[index].Key != key || entries[index].Behaviour is null) return;
        entries[index].Behaviour = null;
        emptySlots++;
        if (current < 0) Compact();
    }

    public void Run(Action<Behaviour> call)
    {
        if (count == 0) return;
        using var region = Profiler.Region(name);
        current = 0;
        while (current < count)
        {
            try
            {
                for (; current < count; current++)
                    if (entries[current].Behaviour is { IsSuspended: false } behaviour) call(behaviour);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, entries[current].Behaviour);
                current++;
            }
        }

        current = -1;
        Compact();
    }

    private static long KeyOf(Behaviour behaviour, int order) => ((long)order << 32) | (uint)behaviour.InstanceId;

    /// <summary>Returns the index of the first entry whose key is equal or higher (binary search); the number of entries if there is none.</summary>
    private int Find(long key)
    {
        int low = 0, high = count;
        while (low < high)
        {
            int middle = (low + high) >> 1;
            if (entries[middle].Key < key) low = middle + 1;
            else high = middle;
        }

        return low;
    }

    /// <summary>Removes the empty slots, but only if they are the majority: pooled objects soon register again and reuse theirs.</summary>
    private void Compact()
    {
        if (emptySlots * 2 <= count) return;
        int kept = 0;
        for (int i = 0; i < count; i++)
            if (entries[i].Behaviour is not null) entries[kept++] = entries[i];
        Array.Clear(entries, kept, count - kept);
        count = kept;
        emptySlots = 0;
    }
}
