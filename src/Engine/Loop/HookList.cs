namespace Engine.Loop;

/// <summary>The enabled behaviours of one hook, by their type's order and then by age.</summary>
/// <remarks>Behaviours may come and go while the list runs: one that leaves is not called any more, one that comes is
/// called in this pass only if its turn is still ahead.</remarks>
internal sealed class HookList(string name)
{
    private struct Entry
    {
        public long Key;
        [BareReference] public Behaviour? Behaviour;
    }

    private Entry[] entries = new Entry[64];
    private int count;
    private int holes;
    private int current = -1;

    public void Add(Behaviour behaviour, int order)
    {
        // Some hooks run once in an hour, if ever: their lists would only grow.
        if (count == entries.Length && holes > 0 && current < 0) CloseHoles();

        long key = ((long)order << 32) | (uint)behaviour.InstanceId;
        int index = count;
        while (index > 0 && entries[index - 1].Key > key) index--;
        if (index > 0 && entries[index - 1].Key == key)
        {
            // It left and came back before the hole it left was closed.
            if (entries[index - 1].Behaviour is null) holes--;
            entries[index - 1].Behaviour = behaviour;
            return;
        }

        if (count == entries.Length) Array.Resize(ref entries, count * 2);
        Array.Copy(entries, index, entries, index + 1, count - index);
        entries[index] = new Entry { Key = key, Behaviour = behaviour };
        count++;
        if (index <= current) current++;
    }

    public void Remove(Behaviour behaviour, int order)
    {
        long key = ((long)order << 32) | (uint)behaviour.InstanceId;
        int low = 0, high = count - 1;
        while (low <= high)
        {
            int middle = (low + high) >> 1;
            if (entries[middle].Key == key)
            {
                if (entries[middle].Behaviour is null) return;
                entries[middle].Behaviour = null;
                holes++;
                return;
            }

            if (entries[middle].Key < key) low = middle + 1;
            else high = middle - 1;
        }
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
                    if (entries[current].Behaviour is { IsAtRest: false } behaviour) call(behaviour);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, entries[current].Behaviour);
                current++;
            }
        }

        current = -1;
        if (holes > 0) CloseHoles();
    }

    private void CloseHoles()
    {
        int kept = 0;
        for (int i = 0; i < count; i++)
            if (entries[i].Behaviour is not null) entries[kept++] = entries[i];
        Array.Clear(entries, kept, count - kept);
        count = kept;
        holes = 0;
    }
}
