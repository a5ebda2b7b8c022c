namespace Engine.Graphics;

/// <summary>Generates mipmaps: each level has half the width and height of the previous one.</summary>
/// <remarks>Done on the CPU. If the GPU did it, a software renderer would wait for all its threads whenever such a texture is bound.</remarks>
internal static class MipmapGenerator
{
    private const int Steps = 4096;

    private static readonly float[] toLinear = [.. Enumerable.Range(0, 256).Select(static value => new Color(value / 255f, 0, 0).ToLinear().R)];
    private static readonly byte[] toEncoded = [.. Enumerable.Range(0, Steps + 1).Select(static step => ((Color32)new Color((float)step / Steps, 0, 0).ToEncoded()).R)];

    /// <summary>Returns an image with half the width and height, at least 1 pixel each: the next mipmap level.</summary>
    /// <param name="bytes">The pixels, one byte for each channel.</param>
    /// <param name="isColor">Whether the first three channels are in sRGB, so that they are averaged in linear light.</param>
    public static byte[] Halve(ReadOnlySpan<byte> bytes, int width, int height, int channels, bool isColor)
    {
        int columns = Math.Max(1, width / 2), rows = Math.Max(1, height / 2);
        byte[] half = new byte[columns * rows * channels];
        int right = width > 1 ? channels : 0, up = height > 1 ? width * channels : 0;
        for (int y = 0; y < rows; y++)
        {
            for (int x = 0; x < columns; x++)
            {
                int from = ((2 * y * width) + (2 * x)) * channels, to = ((y * columns) + x) * channels;
                for (int channel = 0; channel < channels; channel++)
                {
                    int at = from + channel;
                    half[to + channel] = isColor && channel < 3
                        ? toEncoded[(int)(((toLinear[bytes[at]] + toLinear[bytes[at + right]] + toLinear[bytes[at + up]] + toLinear[bytes[at + up + right]]) * Steps / 4) + 0.5f)]
                        : (byte)((bytes[at] + bytes[at + right] + bytes[at + up] + bytes[at + up + right] + 2) / 4);
                }
            }
        }

        return half;
    }
}
