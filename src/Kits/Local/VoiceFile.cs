using System.Buffers.Binary;

namespace Nimbrel.Local;

/// <summary>The file format of voice messages: a magic number, the number of samples, and 4 bits for each (IMA ADPCM).</summary>
/// <remarks>The sample server compiles this file, too, so it depends on nothing else of the kits.</remarks>
internal static class VoiceFile
{
    /// <summary>The sample rate in Hz.</summary>
    public const int Rate = 16000;

    public const int MaxSeconds = 60;

    private const int MagicNumber = 0x31584F56, HeaderLength = 8;

    private static readonly sbyte[] stepChanges = [-1, -1, -1, -1, 2, 4, 6, 8];

    private static readonly short[] stepSizes =
    [
        7, 8, 9, 10, 11, 12, 13, 14, 16, 17, 19, 21, 23, 25, 28, 31, 34, 37, 41, 45, 50, 55, 60, 66, 73, 80, 88, 97, 107, 118, 130, 143, 157, 173, 190, 209, 230, 253, 279, 307,
        337, 371, 408, 449, 494, 544, 598, 658, 724, 796, 876, 963, 1060, 1166, 1282, 1411, 1552, 1707, 1878, 2066, 2272, 2499, 2749, 3024, 3327, 3660, 4026, 4428, 4871, 5358,
        5894, 6484, 7132, 7845, 8630, 9493, 10442, 11487, 12635, 13899, 15289, 16818, 18500, 20350, 22385, 24623, 27086, 29794, 32767,
    ];

    /// <summary>The state of the codec, which encoder and decoder update in the same way.</summary>
    private struct CodecState
    {
        private int value;
        private int step;

        /// <summary>Returns the 4-bit code closest to a sample, and updates the state.</summary>
        public int Encode(short sample)
        {
            int difference = sample - value;
            int code = Math.Min(7, Math.Abs(difference) * 4 / stepSizes[step]) | (difference < 0 ? 8 : 0);
            Decode(code);
            return code;
        }

        public short Decode(int code)
        {
            int difference = ((((code & 7) * 2) + 1) * stepSizes[step]) >> 3;
            value = Math.Clamp((code & 8) != 0 ? value - difference : value + difference, short.MinValue, short.MaxValue);
            step = Math.Clamp(step + stepChanges[code & 7], 0, stepSizes.Length - 1);
            return (short)value;
        }
    }

    public static bool IsSound(ReadOnlySpan<byte> file) =>
        file.Length > HeaderLength && BinaryPrimitives.ReadInt32LittleEndian(file) == MagicNumber
        && CountOf(file) is > 0 and <= Rate * MaxSeconds and var count && file.Length == HeaderLength + ((count + 1) / 2);

    /// <summary>Returns the duration of a valid file, in seconds.</summary>
    public static float LengthOf(ReadOnlySpan<byte> file) => (float)CountOf(file) / Rate;

    public static byte[] Pack(ReadOnlySpan<short> samples)
    {
        samples = samples[..Math.Min(samples.Length, Rate * MaxSeconds)];
        byte[] file = new byte[HeaderLength + ((samples.Length + 1) / 2)];
        BinaryPrimitives.WriteInt32LittleEndian(file, MagicNumber);
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(4), samples.Length);
        var state = new CodecState();
        for (int i = 0; i < samples.Length; i++) file[HeaderLength + (i / 2)] |= (byte)(state.Encode(samples[i]) << (i % 2 * 4));
        return file;
    }

    public static short[] Unpack(ReadOnlySpan<byte> file)
    {
        short[] samples = new short[CountOf(file)];
        var state = new CodecState();
        for (int i = 0; i < samples.Length; i++) samples[i] = state.Decode((file[HeaderLength + (i / 2)] >> (i % 2 * 4)) & 15);
        return samples;
    }

    private static int CountOf(ReadOnlySpan<byte> file) => BinaryPrimitives.ReadInt32LittleEndian(file[4..]);
}
