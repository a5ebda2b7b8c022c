namespace Engine.Loop;

/// <summary>Work that can be divided into independent ranges, which run on several threads.</summary>
public interface IParallelWork
{
    void Run(int start, int end);
}

/// <summary>
/// A thread pool for the engine's own work: a parallel-for on all cores, without allocations. The calling thread works too, and returns
/// when all ranges are done.
/// </summary>
public static class Workers
{
    /// <summary>The number of ranges up to which work runs on the calling thread alone while the cores are busy.</summary>
    private const int MaxSerialRanges = 100;

    private static readonly Lock turn = new();
    private static readonly object wakeUpSignal = new();
    private static readonly int workerCount = StartWorkers();

    private static IParallelWork? work;
    private static int total;
    private static int rangeLength;
    private static int ranges;
    private static int finished;
    private static Exception? failure;

    /// <summary>The number of threads that may still be woken for the current <see cref="Run"/>.</summary>
    private static int wakeUpsLeft;

    /// <summary>The number of wake-ups that were signalled, but not taken by a thread yet.</summary>
    private static int wakeUps;

    /// <summary>
    /// The index of the next range to run (lower 32 bits), and the number of the current <see cref="Run"/> (upper 32 bits). The number prevents a
    /// thread that still has the data of an older run from taking a range.
    /// </summary>
    private static long ticket;

    /// <summary>Whether other work occupies all cores in each frame, as a software renderer does. Then only large work is parallelized.</summary>
    public static bool AreCoresBusy { get; set; }

    /// <summary>
    /// Runs work for <paramref name="count"/> indices from 0 on several threads, in ranges of <paramref name="maxLength"/>. Uses only the calling
    /// thread for small or nested work, and while another thread uses the pool.
    /// </summary>
    public static void Run(IParallelWork task, int count, int maxLength)
    {
        if (count <= 0) return;
        if (count <= (AreCoresBusy ? MaxSerialRanges : 1L) * maxLength || workerCount == 0 || !turn.TryEnter())
        {
            task.Run(0, count);
            return;
        }

        try
        {
            if (work is not null) task.Run(0, count);
            else Spread(task, count, maxLength);
        }
        finally
        {
            turn.Exit();
        }
    }

    private static void Spread(IParallelWork task, int count, int maxLength)
    {
        // Close the last run before its fields change, since a worker may still be reading them.
        long run = (ticket >> 32) + 1;
        Interlocked.Exchange(ref ticket, (run << 32) | int.MaxValue);
        work = task;
        total = count;
        rangeLength = maxLength;
        ranges = (count + maxLength - 1) / maxLength;
        finished = 0;
        failure = null;
        wakeUpsLeft = Math.Min(workerCount, ranges - 1);
        Interlocked.Exchange(ref ticket, (run + 1) << 32);
        WakeWorker();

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
            var (task, count, maxLength, last) = (work, total, rangeLength, ranges);
            int range = (int)seen;
            if (task is null || range >= last) return;
            if (Interlocked.CompareExchange(ref ticket, seen + 1, seen) != seen) continue;

            try
            {
                task.Run(range * maxLength, Math.Min(count, (range + 1) * maxLength));
            }
            catch (Exception exception)
            {
                failure = exception;
            }

            Interlocked.Increment(ref finished);
        }
    }

    /// <summary>Wakes another worker thread if there are ranges of the current work left.</summary>
    private static void WakeWorker()
    {
        if ((int)Volatile.Read(ref ticket) >= ranges || Interlocked.Decrement(ref wakeUpsLeft) < 0) return;
        lock (wakeUpSignal)
        {
            wakeUps++;
            Monitor.Pulse(wakeUpSignal);
        }
    }

    /// <summary>Blocks until woken. No spinning, since other threads need the core meanwhile.</summary>
    private static void WaitForWakeUp()
    {
        lock (wakeUpSignal)
        {
            while (wakeUps == 0) Monitor.Wait(wakeUpSignal);
            wakeUps--;
        }
    }

    private static int StartWorkers()
    {
        int count = Environment.ProcessorCount - 1;
        for (int i = 0; i < count; i++)
        {
            new Thread(static () =>
            {
                while (true)
                {
                    WaitForWakeUp();
                    // Waking a thread takes as long as running several ranges. So the caller wakes one worker, and each worker wakes two more.
                    WakeWorker();
                    WakeWorker();
                    TakeRanges();
                }
            })
            { IsBackground = true, Name = $"Worker {i + 1}" }.Start();
        }

        return count;
    }
}
