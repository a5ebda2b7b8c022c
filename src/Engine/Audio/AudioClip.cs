namespace Engine.Audio;

/// <summary>A recorded or synthesised sound, decoded and ready to be mixed.</summary>
[Exposed]
public sealed class AudioClip : EngineObject
{
    private static long inUse;
    private static long most;

    /// <param name="samples">For each moment one value, or one for the left and one for the right.</param>
    public AudioClip(short[] samples, int rate, bool isStereo = false)
    {
        Samples = samples;
        Rate = rate;
        IsStereo = isStereo;
        most = Math.Max(most, Interlocked.Add(ref inUse, MemoryEstimate));
    }

    /// <summary>Bytes that all clips together hold now.</summary>
    public static long MemoryInUse => Interlocked.Read(ref inUse);

    /// <summary>The most that they have ever held together.</summary>
    public static long MostMemoryUsed => most;

    /// <summary>In seconds.</summary>
    [Exposed] public float Length => (float)FrameCount / Rate;

    /// <summary>Moments a second.</summary>
    [Exposed] public int Rate { get; }

    [Exposed] public bool IsStereo { get; }

    public override long MemoryEstimate => Samples.Length * 2L;

    /// <summary>For each moment one value, or one for the left and one for the right.</summary>
    public short[] Samples { get; }

    /// <summary>The number of moments.</summary>
    public int FrameCount => IsStereo ? Samples.Length / 2 : Samples.Length;

    protected override void Release() => Interlocked.Add(ref inUse, -MemoryEstimate);
}
