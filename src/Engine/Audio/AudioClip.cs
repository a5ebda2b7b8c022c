namespace Engine.Audio;

/// <summary>A recorded or synthesised sound for the mixer. Long Vorbis files are streamed: decoded while they play.</summary>
[Exposed]
public sealed class AudioClip : EngineObject
{
    private static long inUse;
    private static long peak;

    private readonly byte[]? file;

    /// <summary>Creates a clip from uncompressed samples.</summary>
    /// <param name="samples">The samples; in stereo alternately left and right.</param>
    public AudioClip(short[] samples, int rate, bool isStereo = false)
    {
        Samples = samples;
        Rate = rate;
        IsStereo = isStereo;
        FrameCount = isStereo ? samples.Length / 2 : samples.Length;
        MemoryEstimate = samples.Length * 2L;
        peak = Math.Max(peak, Interlocked.Add(ref inUse, MemoryEstimate));
    }

    /// <summary>Creates a streamed clip.</summary>
    /// <param name="file">The whole Vorbis file.</param>
    internal AudioClip(byte[] file, int frameCount, int rate, bool isStereo)
    {
        (this.file, FrameCount, Rate, IsStereo, Samples) = (file, frameCount, rate, isStereo, []);
        MemoryEstimate = file.Length;
        peak = Math.Max(peak, Interlocked.Add(ref inUse, MemoryEstimate));
    }

    /// <summary>
    /// Subtracts the clip's memory from <see cref="MemoryInUse"/> if it is garbage-collected without having been destroyed. Also runs for clips
    /// that were created without a constructor, whose fields all have their default values.
    /// </summary>
    ~AudioClip() => Release();

    /// <summary>The memory of all clips that are not destroyed, in bytes: their samples, or the files of streamed ones.</summary>
    public static long MemoryInUse => Interlocked.Read(ref inUse);

    /// <summary>The peak of <see cref="MemoryInUse"/>, the memory of all audio clips in bytes.</summary>
    public static long MostMemoryUsed => peak;

    /// <summary>The duration in seconds.</summary>
    [Exposed] public float Length => (float)FrameCount / Rate;

    /// <summary>The sample rate in hertz.</summary>
    [Exposed] public int Rate { get; }

    [Exposed] public bool IsStereo { get; }

    public override long MemoryEstimate { get; }

    /// <summary>The samples, in stereo alternately left and right. Empty for a streamed clip.</summary>
    public short[] Samples { get; }

    /// <summary>The number of sample frames, which is the number of samples per channel.</summary>
    public int FrameCount { get; }

    /// <summary>Returns a decoder for one playback of a streamed clip; null for a clip that is completely in <see cref="Samples"/>.</summary>
    internal ClipStream? Open() => file is null ? null : new ClipStream(file);

    protected override void Release()
    {
        GC.SuppressFinalize(this);
        Interlocked.Add(ref inUse, -MemoryEstimate);
    }
}
