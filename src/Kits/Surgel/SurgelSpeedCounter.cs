namespace Nimbrel.Surgel;

/// <summary>Measures the download speed, as an average in which the latest samples weigh most.</summary>
internal sealed class SurgelSpeedCounter
{
    private const int MaxSamples = 5;

    private readonly Queue<long> samples = new(MaxSamples);
    private long lastSize;
    private float untilSample = 1;
    private bool isRunning;

    /// <summary>The number of bytes downloaded so far, set by the caller.</summary>
    public long CurrentSize { get; set; }

    /// <summary>The average download speed in bytes per second, in which the latest samples weigh most.</summary>
    public uint Speed
    {
        get
        {
            long sum = 0, weights = 0;
            int age = 0;
            foreach (long sample in samples)
            {
                age++;
                sum += sample * age * age;
                weights += age * age;
            }

            return (uint)(sum / Math.Max(1, weights));
        }
    }

    public void Start()
    {
        samples.Clear();
        (lastSize, CurrentSize) = (0, 0);
        isRunning = true;
    }

    public void Stop()
    {
        samples.Clear();
        isRunning = false;
    }

    public void Tick(float seconds)
    {
        if (!isRunning || (untilSample -= seconds) > 0) return;
        untilSample = 1;
        if (samples.Count == MaxSamples) samples.Dequeue();
        samples.Enqueue(Math.Max(0, CurrentSize - lastSize));
        lastSize = CurrentSize;
    }
}
