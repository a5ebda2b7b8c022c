/*
 * Evaluates a curve through a list of keys that stays sorted by strictly rising time, because keys
 * enter only through `AddKey`. `Evaluate` relies on that order: it first maps a time outside the
 * keys through `Wrap`, then finds the two neighbouring keys by binary search and blends them in
 * `Interpolate`. Without keys the result is 0, and with one key it is that key's value.
 */
using System.Runtime.InteropServices;

namespace Engine.Maths;

/// <summary>A value over time, interpolated between keys by cubic Hermite splines.</summary>
/// <remarks>An infinite tangent makes a step: the value is constant until the next key.</remarks>
[Exposed]
public sealed class AnimationCurve
{
    private readonly List<CurveKey> keys = [];

    public AnimationCurve(params ReadOnlySpan<CurveKey> keys)
    {
        foreach (var key in keys) AddKey(key);
    }

    public WrapMode PreWrap { get; set; } = WrapMode.ClampForever;

    public WrapMode PostWrap { get; set; } = WrapMode.ClampForever;

    /// <summary>The keys, sorted by time.</summary>
    public IReadOnlyList<CurveKey> Keys => keys;

    [Exposed] public int Length => keys.Count;

    public static AnimationCurve Constant(float value) => new(new CurveKey(0, value), new CurveKey(1, value));

    public static AnimationCurve Linear(float startTime, float startValue, float endTime, float endValue)
    {
        // With equal times, the second key replaces the first, which leaves a single key with
        // `endValue`.
        float slope = endTime == startTime ? 0 : (endValue - startValue) / (endTime - startTime);
        return new(new CurveKey(startTime, startValue, slope, slope), new CurveKey(endTime, endValue, slope, slope));
    }

    /// <summary>Returns a curve with horizontal tangents at both ends.</summary>
    public static AnimationCurve EaseInOut(float startTime, float startValue, float endTime, float endValue) =>
        new(new CurveKey(startTime, startValue), new CurveKey(endTime, endValue));

    public AnimationCurve Clone() => new([.. keys]) { PreWrap = PreWrap, PostWrap = PostWrap };

    /// <summary>Inserts a key by its time, replacing one at the same time. Returns its index.</summary>
    public int AddKey(CurveKey key)
    {
        // Searches from the end, so keys added in order of time are appended without moving
        // others. With keys at 0, 1 and 2, a new key at 1 stops at index 2 and replaces the one at
        // index 1.
        int index = keys.Count;
        while (index > 0 && keys[index - 1].Time > key.Time) index--;
        if (index > 0 && keys[index - 1].Time == key.Time) keys[--index] = key;
        else keys.Insert(index, key);
        return index;
    }

    [Exposed]
    public int AddKey(float time, float value) => AddKey(new CurveKey(time, value));

    [Exposed]
    public void RemoveKey(int index) => keys.RemoveAt(index);

    [Exposed]
    public float Evaluate(float time)
    {
        var keys = CollectionsMarshal.AsSpan(this.keys);
        if (keys.IsEmpty) return 0;
        // Modes other than `Loop` and `PingPong` leave the time outside, and the next two checks
        // then hold the end value.
        if (time < keys[0].Time || time > keys[^1].Time) time = Wrap(time);
        if (time <= keys[0].Time) return keys[0].Value;
        if (time >= keys[^1].Time) return keys[^1].Value;

        // Keeps `keys[low].Time <= time < keys[high].Time`, so at the exact time of a key, the
        // segment that starts there is used.
        int low = 0, high = keys.Length - 1;
        while (high - low > 1)
        {
            int middle = (low + high) >> 1;
            if (keys[middle].Time <= time) low = middle;
            else high = middle;
        }

        return Interpolate(keys[low], keys[high], time);
    }

    private static float Interpolate(in CurveKey from, in CurveKey to, float time)
    {
        // An infinite tangent on either side would turn the sum below into infinity or NaN.
        if (float.IsInfinity(from.OutTangent) || float.IsInfinity(to.InTangent)) return from.Value;
        float length = to.Time - from.Time;
        float t = (time - from.Time) / length;
        float t2 = t * t, t3 = t2 * t;
        // Tangents are slopes per unit of time, so `length` scales them to `t`, which runs from 0
        // to 1.
        return (((2 * t3) - (3 * t2) + 1) * from.Value) + ((t3 - (2 * t2) + t) * length * from.OutTangent)
            + (((-2 * t3) + (3 * t2)) * to.Value) + ((t3 - t2) * length * to.InTangent);
    }

    private float Wrap(float time)
    {
        float start = keys[0].Time, length = keys[^1].Time - start;
        // A single key spans no time that could repeat.
        if (length <= 0) return time;
        return (time < start ? PreWrap : time > start + length ? PostWrap : WrapMode.ClampForever) switch
        {
            WrapMode.Loop => start + Mathx.Repeat(time - start, length),
            WrapMode.PingPong => start + Mathx.PingPong(time - start, length),
            _ => time,
        };
    }
}
