namespace Crafts.Movement;

/// <summary>A curve through keyframes, with smooth interpolation that never overshoots a key. Constant before the first and after the last.</summary>
public sealed class KeyframeCurve
{
    private readonly float[] times;
    private readonly Vector4[] values;
    private readonly Vector4[] slopes;

    /// <summary>Creates a curve through the given keyframes.</summary>
    /// <param name="repeats">Whether the curve is played in a loop: its first and last slope are then equal. The caller wraps the time.</param>
    public KeyframeCurve(IReadOnlyList<(float Time, Vector4 Value)> keys, bool repeats = false)
    {
        times = [.. keys.Select(static key => key.Time)];
        values = [.. keys.Select(static key => key.Value)];
        slopes = new Vector4[times.Length];
        int last = times.Length - 1;
        for (int i = 0; i <= last; i++)
        {
            if ((i == 0 || i == last) && !repeats) continue;
            var (before, after) = i == 0 || i == last ? (last - 1, 0) : (i - 1, i);
            if (last > 0) slopes[i] = SlopeBetween(before, after);
        }
    }

    public Vector4 At(float time)
    {
        int next = Array.FindIndex(times, key => key > time);
        if (next < 0) return values[^1];
        if (next == 0) return values[0];
        float length = times[next] - times[next - 1], t = (time - times[next - 1]) / length, t2 = t * t, t3 = t2 * t;
        return (values[next - 1] * ((2 * t3) - (3 * t2) + 1)) + (values[next] * ((3 * t2) - (2 * t3)))
            + (slopes[next - 1] * ((t3 - (2 * t2) + t) * length)) + (slopes[next] * ((t3 - t2) * length));
    }

    /// <summary>Returns the curve's slope at the key between two segments, given by their indices. It is 0 at an extreme.</summary>
    private Vector4 SlopeBetween(int before, int after)
    {
        var (first, second) = (SlopeOf(before), SlopeOf(after));
        return new Vector4(Mean(first.X, second.X), Mean(first.Y, second.Y), Mean(first.Z, second.Z), Mean(first.W, second.W));
    }

    private Vector4 SlopeOf(int piece) => (values[piece + 1] - values[piece]) / MathF.Max(times[piece + 1] - times[piece], 1e-5f);

    private static float Mean(float a, float b) => a * b <= 0 ? 0 : 2 * a * b / (a + b);
}
