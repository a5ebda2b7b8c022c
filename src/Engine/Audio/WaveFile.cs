/*
 * Converts between the bytes of a WAV file and an AudioClip, in memory only. Read checks a fixed
 * header, then walks the chunks after it until it finds the samples. Write puts the same kind of
 * header directly before a single chunk of samples. Both go through Head, whose field order and
 * sizes are the file's layout.
 */
using System.Runtime.InteropServices;

namespace Engine.Audio;

/// <summary>Reads and writes uncompressed WAV files with 16-bit samples.</summary>
public static class WaveFile
{
    /// <summary>
    /// Each is four letters read as a little-endian integer: "RIFF" is 52 49 46 46 in the file, so
    /// 0x46464952.
    /// </summary>
    private const int Riff = 0x46464952, Wave = 0x45564157, Format = 0x20746D66, Data = 0x61746164;
    private const short PlainSamples = 1;

    [StructLayout(LayoutKind.Sequential, Pack = 2)]
    private struct Head
    {
        public int Riff, Length, Wave, Format, FormatLength;
        public short Kind, Channels;
        public int Rate, BytesPerSecond;
        public short FrameSize, BitsPerSample;
    }

    /// <summary>
    /// Decodes the content of a WAV file. Throws an <see cref="InvalidDataException"/> unless it has 16-bit samples and one or two channels.
    /// </summary>
    public static AudioClip Read(ReadOnlySpan<byte> file)
    {
        int size = Marshal.SizeOf<Head>();
        if (file.Length < size) throw new InvalidDataException("This is not a WAV file.");
        var head = MemoryMarshal.Read<Head>(file);
        // The format chunk must come first: a file with another chunk before it is refused.
        if (head.Riff != Riff || head.Wave != Wave || head.Format != Format) throw new InvalidDataException("This is not a WAV file.");
        if (head.Kind != PlainSamples || head.BitsPerSample != 16 || head.Channels is not (1 or 2) || head.Rate <= 0)
            throw new InvalidDataException($"Only WAV files with 16 bits and one or two channels are supported, not {head.BitsPerSample} bits and {head.Channels}.");

        // There may be chunks with metadata between the header and the samples.
        for (long at = 20L + head.FormatLength; at >= 0 && at + 8 <= file.Length;)
        {
            var chunk = MemoryMarshal.Cast<byte, int>(file.Slice((int)at, 8));
            var content = file[(int)(at + 8)..];
            // A length beyond the end of the file is cut to the bytes present, and a negative one
            // gives an empty clip.
            if (chunk[0] == Data) return new AudioClip(MemoryMarshal.Cast<byte, short>(content[..Math.Clamp(chunk[1], 0, content.Length)]).ToArray(), head.Rate, head.Channels == 2);
            // Chunks are padded to an even length: one of 5 bytes takes 8 + 5 + 1 = 14.
            at += 8 + (uint)chunk[1] + (chunk[1] & 1);
        }

        throw new InvalidDataException("The WAV file has no samples.");
    }

    public static byte[] Write(AudioClip clip)
    {
        var samples = MemoryMarshal.AsBytes(clip.Samples.AsSpan());
        short channels = (short)(clip.IsStereo ? 2 : 1);
        var head = new Head
        {
            Riff = Riff,
            Length = 36 + samples.Length,
            Wave = Wave,
            Format = Format,
            FormatLength = 16,
            Kind = PlainSamples,
            Channels = channels,
            Rate = clip.Rate,
            BytesPerSecond = clip.Rate * channels * 2,
            FrameSize = (short)(channels * 2),
            BitsPerSample = 16,
        };
        // 36 bytes of Head and 8 of chunk header precede the samples. Length leaves out the first
        // 8 bytes of the file, hence 36 there.
        byte[] file = new byte[44 + samples.Length];
        MemoryMarshal.Write(file, head);
        MemoryMarshal.Write(file.AsSpan(36), Data);
        MemoryMarshal.Write(file.AsSpan(40), samples.Length);
        samples.CopyTo(file.AsSpan(44));
        return file;
    }
}
