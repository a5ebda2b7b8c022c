namespace Engine.Graphics;

/// <summary>Makes the smaller sizes of a picture, each of which has half the pixels each way.</summary>
/// <remarks>
/// Devices can do that themselves. But a software renderer draws them, and from then on waits for all its threads whenever such a
/// texture comes into use.
/// </remarks>
internal static class SmallerSizes
{
    private const int Steps = 4096;

    private static readonly float[] light = [.. Enumerable.Range(0, 256).Select(static shown => new Color(shown / 255f, 0, 0).ToLinear().R)];
    private static readonly byte[] shown = [.. Enumerable.Range(0, Steps + 1).Select(static step => ((Color32)new Color((float)step / Steps, 0, 0).ToEncoded()).R)];

    /// <summary>The next smaller size.</summary>
    /// <param name="bytes">One byte for each channel.</param>
    /// <param name="isColor">The first three channels are what displays show, not amounts.</param>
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
                        ? shown[(int)(((light[bytes[at]] + light[bytes[at + right]] + light[bytes[at + up]] + light[bytes[at + up + right]]) * Steps / 4) + 0.5f)]
                        : (byte)((bytes[at] + bytes[at + right] + bytes[at + up] + bytes[at + up + right] + 2) / 4);
                }
            }
        }

        return half;
    }
}
