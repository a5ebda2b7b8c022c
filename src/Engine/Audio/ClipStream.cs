using NVorbis;

namespace Engine.Audio;

/// <summary>Decodes a long piece while it plays: only a stretch of it lies in memory.</summary>
internal sealed class ClipStream(byte[] file)
{
    private readonly VorbisReader reader = new(new MemoryStream(file), closeOnDispose: true);
    private float[] decoded = new float[4096];
    private int count;

    /// <summary>For each moment of the stretch one value, or one for each side.</summary>
    public short[] Samples { get; private set; } = new short[16384];

    /// <summary>The moment of the piece at which the stretch begins.</summary>
    public int First { get; private set; }

    /// <summary>Moves the stretch on, so that it begins at a moment and has so many more, unless the piece ends before.</summary>
    public void Load(int from, int needed)
    {
        int channels = reader.Channels, gone = from - First;
        if (gone < 0 || gone > count)
        {
            reader.SeekTo(from);
            (gone, count) = (0, 0);
        }

        First = from;
        count -= gone;
        if (needed * channels > Samples.Length)
        {
            short[] larger = new short[needed * channels * 2];
            Samples.AsSpan(gone * channels, count * channels).CopyTo(larger);
            Samples = larger;
        }
        else
        {
            Samples.AsSpan(gone * channels, count * channels).CopyTo(Samples);
        }

        while (count < needed)
        {
            int room = Math.Min(decoded.Length, Samples.Length - (count * channels)), read = reader.ReadSamples(decoded, 0, room - (room % channels));
            if (read <= 0) return;
            var into = Samples.AsSpan(count * channels);
            for (int i = 0; i < read; i++) into[i] = ToSample(decoded[i]);
            count += read / channels;
        }
    }

    public static short ToSample(float value) => (short)(Math.Clamp(value, -1, 1) * short.MaxValue);
}
