namespace Engine.Audio;

/// <summary>A recorded or synthesised sound, ready to be mixed. Long pieces are decoded while they play.</summary>
[Exposed]
public sealed class AudioClip : EngineObject
{
    private static long inUse;
    private static long most;

    private readonly byte[]? file;

    /// <param name="samples">For each moment one value, or one for the left and one for the right.</param>
    public AudioClip(short[] samples, int rate, bool isStereo = false)
    {
        Samples = samples;
        Rate = rate;
        IsStereo = isStereo;
        FrameCount = isStereo ? samples.Length / 2 : samples.Length;
        most = Math.Max(most, Interlocked.Add(ref inUse, MemoryEstimate));
    }

    /// <summary>A long piece.</summary>
    /// <param name="file">The whole Vorbis file.</param>
    internal AudioClip(byte[] file, int frameCount, int rate, bool isStereo)
    {
        (this.file, FrameCount, Rate, IsStereo, Samples) = (file, frameCount, rate, isStereo, []);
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

    public override long MemoryEstimate => file?.Length ?? Samples.Length * 2L;

    /// <summary>For each moment one value, or one for the left and one for the right; none of a long piece.</summary>
    public short[] Samples { get; }

    /// <summary>The number of moments.</summary>
    public int FrameCount { get; }

    /// <summary>What decodes a long piece for one who plays it; null when all of it lies in <see cref="Samples"/>.</summary>
    internal ClipStream? Open() => file is null ? null : new ClipStream(file);

    protected override void Release() => Interlocked.Add(ref inUse, -MemoryEstimate);
}
