using System.Runtime.CompilerServices;

namespace Engine.Animation;

/// <summary>A blend of several poses by weight. Channels that none of them animates have weight 0.</summary>
internal sealed class PoseBlend
{
    [ThreadStatic] private static PoseBlend? own;

    private Vector4[] sums = [];
    private float[] weights = [];

    /// <summary>Returns an empty blend. Each thread reuses one object, so it is valid until the thread's next call.</summary>
    public static PoseBlend Begin(int channels)
    {
        var blend = own ??= new PoseBlend();
        if (blend.sums.Length < channels) (blend.sums, blend.weights) = (new Vector4[channels], new float[channels]);
        blend.sums.AsSpan(0, channels).Clear();
        blend.weights.AsSpan(0, channels).Clear();
        return blend;
    }

    /// <summary>Adds a pose's value for one channel, multiplied by the weight of the pose.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Add(int channel, Vector4 value, float weight, bool isRotation)
    {
        ref var sum = ref sums[channel];
        // A quaternion and its negative are the same rotation. Adds the one that matches the sum.
        sum += value * (isRotation && Vector4.Dot(sum, value) < 0 ? -weight : weight);
        weights[channel] += weight;
    }

    /// <summary>Returns the total weight of a channel, and its weighted mean as the value.</summary>
    public float Get(int channel, bool isRotation, out Vector4 value)
    {
        float weight = weights[channel];
        value = weight <= 0 ? default : isRotation ? Vector4.Normalize(sums[channel]) : sums[channel] / weight;
        return weight;
    }
}
