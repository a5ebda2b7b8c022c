using NVorbis;

namespace Engine.Audio;

/// <summary>A decoder for one playback of a streamed clip. Only a section of the decoded samples is in memory.</summary>
internal sealed class ClipStream(byte[] file)
{
    private readonly VorbisReader reader = new(new MemoryStream(file), closeOnDispose: true);
    private readonly float[] decoded = new float[4096];
    private int count;
    private bool isDamaged;

    /// <summary>The decoded section, in stereo alternately left and right. The array may be longer.</summary>
    public short[] Samples { get; private set; } = new short[16384];

    /// <summary>The index, within the clip, of the first sample frame in <see cref="Samples"/>.</summary>
    public int First { get; private set; }

    /// <summary>
    /// Decodes at least <paramref name="needed"/> sample frames of the clip, beginning at <paramref name="from"/>. After the end of the clip, they
    /// are silent.
    /// </summary>
    /// <remarks>A damaged file is logged, and its rest is silent: an exception on the mixer's thread would end the program.</remarks>
    public void Load(int from, int needed)
    {
        int channels = reader.Channels, discarded = from - First;
        bool isElsewhere = discarded < 0 || discarded > count;
        if (isElsewhere) (discarded, count) = (0, 0);
        First = from;
        count -= discarded;
        if (needed * channels > Samples.Length)
        {
            short[] larger = new short[needed * channels * 2];
            Samples.AsSpan(discarded * channels, count * channels).CopyTo(larger);
            Samples = larger;
        }
        else
        {
            Samples.AsSpan(discarded * channels, count * channels).CopyTo(Samples);
        }

        try
        {
            if (isElsewhere && !isDamaged) reader.SeekTo(from);
            for (bool goesOn = !isDamaged; goesOn && count < needed;) goesOn = Decode(channels);
        }
        catch (Exception exception) when (exception is InvalidDataException or InvalidOperationException or ArgumentException)
        {
            isDamaged = true;
            Log.Error($"A streamed sound is damaged: {exception.Message}");
        }

        if (count < needed) Samples.AsSpan(count * channels).Clear();
    }

    /// <summary>Decodes the next samples of the clip and appends them to <see cref="Samples"/>. Returns false at the end of the clip.</summary>
    private bool Decode(int channels)
    {
        int room = Math.Min(decoded.Length, Samples.Length - (count * channels)), read = reader.ReadSamples(decoded, 0, room - (room % channels));
        var into = Samples.AsSpan(count * channels);
        for (int i = 0; i < read; i++) into[i] = ToSample(decoded[i]);
        count += read / channels;
        return read > 0;
    }

    public static short ToSample(float value) => (short)(Math.Clamp(value, -1, 1) * short.MaxValue);
}
