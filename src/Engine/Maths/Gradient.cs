namespace Engine.Maths;

/// <summary>A colour gradient from 0 to 1, with separate keys for colour and alpha.</summary>
[Exposed]
public sealed class Gradient
{
    /// <summary>The colour keys, which must be sorted by time. Their alpha is not used.</summary>
    public List<(float Time, Color Color)> Colors { get; } = [];

    public List<(float Time, float Alpha)> Alphas { get; } = [];

    public Gradient Clone()
    {
        var copy = new Gradient();
        copy.Colors.AddRange(Colors);
        copy.Alphas.AddRange(Alphas);
        return copy;
    }

    [Exposed]
    public Color Evaluate(float time) => Find(Colors, time, Color.White, Color.Lerp).WithAlpha(Find(Alphas, time, 1, Mathx.Lerp));

    private static T Find<T>(List<(float Time, T Value)> keys, float time, T otherwise, Func<T, T, float, T> between)
    {
        if (keys.Count == 0) return otherwise;
        int next = 0;
        while (next < keys.Count && keys[next].Time < time) next++;
        if (next == 0) return keys[0].Value;
        if (next == keys.Count) return keys[^1].Value;
        return between(keys[next - 1].Value, keys[next].Value, Mathx.InverseLerp(keys[next - 1].Time, keys[next].Time, time));
    }
}
