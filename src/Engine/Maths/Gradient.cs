namespace Engine.Maths;

/// <summary>Colours and alphas along a line from 0 to 1, each with keys of its own.</summary>
[Exposed]
public sealed class Gradient
{
    /// <summary>Colours by time; their alpha is not used.</summary>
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
    public Color Evaluate(float time)
    {
        var color = Color.White;
        if (Colors.Count > 0)
        {
            int next = 0;
            while (next < Colors.Count && Colors[next].Time < time) next++;
            if (next == 0) color = Colors[0].Color;
            else if (next == Colors.Count) color = Colors[^1].Color;
            else color = Color.Lerp(Colors[next - 1].Color, Colors[next].Color, Mathx.InverseLerp(Colors[next - 1].Time, Colors[next].Time, time));
        }

        float alpha = 1;
        if (Alphas.Count > 0)
        {
            int next = 0;
            while (next < Alphas.Count && Alphas[next].Time < time) next++;
            if (next == 0) alpha = Alphas[0].Alpha;
            else if (next == Alphas.Count) alpha = Alphas[^1].Alpha;
            else alpha = Mathx.Lerp(Alphas[next - 1].Alpha, Alphas[next].Alpha, Mathx.InverseLerp(Alphas[next - 1].Time, Alphas[next].Time, time));
        }

        return color.WithAlpha(alpha);
    }
}
