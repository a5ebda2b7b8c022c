namespace Engine.Loop;

/// <summary>Work that can be cut into ranges which do not touch each other's results.</summary>
public interface IParallelWork
{
    void Run(int start, int end);
}

/// <summary>Spreads the layer's own work over all cores, without allocating. The caller works too, and returns when all is done.</summary>
public static class Workers
{
    /// <summary>Work of fewer ranges is not worth the cores that others are using.</summary>
    private const int ManyRanges = 100;

    private static readonly Lock turn = new();
    private static readonly object bell = new();
    private static readonly int helpers = StartHelpers();

    private static IParallelWork? work;
    private static int total;
    private static int rangeLength;
    private static int ranges;
    private static int finished;
    private static Exception? failure;

    /// <summary>How many helpers may still be called for this run, and how many calls nobody has heard yet.</summary>
    private static int needed;
    private static int calls;

    /// <summary>The number of the run above, the next range to take below: a helper that overslept can't take part in a later run by mistake.</summary>
    private static long ticket;

    /// <summary>A renderer without a graphics card has work for all cores in each frame. Then only large work is spread.</summary>
    public static bool AreCoresBusy { get; set; }

    /// <summary>Runs the ranges of 0 to <paramref name="count"/>, each at most <paramref name="most"/> long. Work inside work runs on the spot.</summary>
    public static void Run(IParallelWork task, int count, int most)
    {
        if (count <= 0) return;
        if (count <= (AreCoresBusy ? ManyRanges : 1L) * most || helpers == 0 || !turn.TryEnter())
        {
            task.Run(0, count);
            return;
        }

        try
        {
            if (work is not null) task.Run(0, count);
            else Spread(task, count, most);
        }
        finally
        {
            turn.Exit();
        }
    }

    private static void Spread(IParallelWork task, int count, int most)
    {
        // Close the last run for good before its fields change under a helper that is still looking at them.
        long run = (ticket >> 32) + 1;
        Interlocked.Exchange(ref ticket, (run << 32) | int.MaxValue);
        work = task;
        total = count;
        rangeLength = most;
        ranges = (count + most - 1) / most;
        finished = 0;
        failure = null;
        needed = Math.Min(helpers, ranges - 1);
        Interlocked.Exchange(ref ticket, (run + 1) << 32);
        CallHelper();

        TakeRanges();
        var waiting = new SpinWait();
        while (Volatile.Read(ref finished) < ranges) waiting.SpinOnce(sleep1Threshold: -1);
        work = null;
        if (failure is { } thrown) throw new AggregateException(thrown);
    }

    private static void TakeRanges()
    {
        while (true)
        {
            long seen = Volatile.Read(ref ticket);
            var (task, count, most, last) = (work, total, rangeLength, ranges);
            int range = (int)seen;
            if (task is null || range >= last) return;
            if (Interlocked.CompareExchange(ref ticket, seen + 1, seen) != seen) continue;

            try
            {
                task.Run(range * most, Math.Min(count, (range + 1) * most));
            }
            catch (Exception exception)
            {
                failure = exception;
            }

            Interlocked.Increment(ref finished);
        }
    }

    /// <summary>Wakes another helper, if there is still something to do.</summary>
    private static void CallHelper()
    {
        if ((int)Volatile.Read(ref ticket) >= ranges || Interlocked.Decrement(ref needed) < 0) return;
        lock (bell)
        {
            calls++;
            Monitor.Pulse(bell);
        }
    }

    /// <summary>Waits for a call without keeping a core busy, which others need meanwhile.</summary>
    private static void Sleep()
    {
        lock (bell)
        {
            while (calls == 0) Monitor.Wait(bell);
            calls--;
        }
    }

    private static int StartHelpers()
    {
        int count = Environment.ProcessorCount - 1;
        for (int i = 0; i < count; i++)
        {
            new Thread(static () =>
            {
                while (true)
                {
                    Sleep();
                    // To wake somebody takes as long as many a range. So the caller wakes one, and whoever is awake two more.
                    CallHelper();
                    CallHelper();
                    TakeRanges();
                }
            })
            { IsBackground = true, Name = $"Worker {i + 1}" }.Start();
        }

        return count;
    }
}
