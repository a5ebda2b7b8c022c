namespace KX.Utility;

/// <summary>A profiler for named code regions: the number of calls, and their total and maximum time.</summary>
/// <remarks>Main thread only. Allocates only for new regions, and when more than 1000 are open at once.</remarks>
public static class FunctionProfiler
{
    private const int SlotsAtStart = 1000;
    private const int MoreSlots = 100;
    private const int LastBegun = -1;
    private const int NoSlot = -1;

    /// <summary>The measured calls and times of the code regions, by name and info, in the order in which the regions first ended.</summary>
    public static readonly Dictionary<string, Dictionary<string, Record>> name2Records = [];

    private static readonly List<int> iDs = new(SlotsAtStart);
    private static Sample[] samples = new Sample[SlotsAtStart];
    private static int freeIndex = ChainFreeSlots(0);

    /// <summary>Starts to measure a code region. Returns its id for <see cref="EndSample"/>.</summary>
    /// <param name="name">The name of a group of regions, such as "LoadAsset".</param>
    /// <param name="info">The region within the group, such as the path of the asset.</param>
    public static int BeginSample(string? name, string? info)
    {
        int id = TakeSlot();
        samples[id].Begin(name ?? "", info ?? "");
        iDs.Add(id);
        return id;
    }

    /// <summary>Ends a code region, and adds its time to the results. The id -1 stands for the open region that was started last.</summary>
    public static void EndSample(int id)
    {
        int place = id == LastBegun ? iDs.Count - 1 : iDs.LastIndexOf(id);
        id = iDs[place];
        ref var sample = ref samples[id];
        RecordOf(sample.name, sample.info).Add(sample.End());

        sample.nextFreeIndex = freeIndex;
        freeIndex = id;
        iDs.RemoveAt(place);
    }

    public static void ClearAll() => name2Records.Clear();

    private static Record RecordOf(string name, string info)
    {
        if (!name2Records.TryGetValue(name, out var records)) name2Records[name] = records = [];
        if (!records.TryGetValue(info, out var record)) records[info] = record = new Record(name, info);
        return record;
    }

    private static int TakeSlot()
    {
        if (freeIndex == NoSlot)
        {
            int first = samples.Length;
            Array.Resize(ref samples, first + MoreSlots);
            freeIndex = ChainFreeSlots(first);
        }

        int id = freeIndex;
        freeIndex = samples[id].nextFreeIndex;
        return id;
    }

    private static int ChainFreeSlots(int first)
    {
        for (int i = first; i < samples.Length; i++) samples[i].nextFreeIndex = i + 1;
        samples[^1].nextFreeIndex = NoSlot;
        return first;
    }

    /// <summary>The number of calls of one code region, and their maximum and total time in seconds.</summary>
    public sealed class Record(string name, string info)
    {
        public readonly string name = name;
        public readonly string info = info;
        public int count;
        public float maxTime;
        public float totalTime;

        public void Add(float time)
        {
            count++;
            maxTime = Math.Max(maxTime, time);
            totalTime += time;
        }
    }

    /// <summary>Measures the execution time of the code in a using statement.</summary>
    public readonly struct Scope(string? name, string? info) : IDisposable
    {
        private readonly int id = BeginSample(name, info);

        public void Dispose() => EndSample(id);
    }

    private struct Sample
    {
        public int nextFreeIndex;
        public string name;
        public string info;
        private double startTime;

        public void Begin(string name, string info)
        {
            this.name = name;
            this.info = info;
            startTime = Time.RealTime;
        }

        public readonly float End() => (float)(Time.RealTime - startTime);
    }
}
