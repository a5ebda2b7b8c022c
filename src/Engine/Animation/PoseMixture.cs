using System.Runtime.CompilerServices;

namespace Engine.Animation;

/// <summary>A pose that is mixed out of several, each with its weight. A channel that none of them has stays without any.</summary>
internal sealed class PoseMixture
{
    [ThreadStatic] private static PoseMixture? own;

    private Vector4[] sums = [];
    private float[] weights = [];

    /// <summary>An empty mixture, which belongs to this thread until it asks for the next.</summary>
    public static PoseMixture Begin(int channels)
    {
        var mixture = own ??= new PoseMixture();
        if (mixture.sums.Length < channels) (mixture.sums, mixture.weights) = (new Vector4[channels], new float[channels]);
        mixture.sums.AsSpan(0, channels).Clear();
        mixture.weights.AsSpan(0, channels).Clear();
        return mixture;
    }

    /// <remarks>A rotation and its negative are the same turn, so each joins on the side of those before it.</remarks>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Add(int channel, Vector4 value, float weight, bool isRotation)
    {
        ref var sum = ref sums[channel];
        sum += value * (isRotation && Vector4.Dot(sum, value) < 0 ? -weight : weight);
        weights[channel] += weight;
    }

    /// <summary>The mean of what was added, and how much that was in all.</summary>
    public float Get(int channel, bool isRotation, out Vector4 value)
    {
        float weight = weights[channel];
        value = weight <= 0 ? default : isRotation ? Vector4.Normalize(sums[channel]) : sums[channel] / weight;
        return weight;
    }
}
