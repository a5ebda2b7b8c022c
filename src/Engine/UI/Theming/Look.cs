namespace Engine.UI.Theming;

/// <summary>The style of a box in the interface.</summary>
public readonly record struct Look(Color Fill, Color Line, float LineWidth, float Radius)
{
    /// <summary>The distance over which the shadow of the box fades out; 0 for none.</summary>
    public float Shadow { get; init; }

    public float Scale { get; init; } = 1;

    public Look Fade(float factor) => this with { Fill = Fill.WithAlpha(Fill.A * factor), Line = Line.WithAlpha(Line.A * factor) };

    /// <summary>Interpolates between two styles, except for corner radius and shadow, which change at once.</summary>
    public static Look Lerp(in Look from, in Look to, float progress) => to with
    {
        Fill = Color.Lerp(from.Fill, to.Fill, progress),
        Line = Color.Lerp(from.Line, to.Line, progress),
        LineWidth = Mathx.Lerp(from.LineWidth, to.LineWidth, progress),
        Scale = from.Scale + ((to.Scale - from.Scale) * progress),
    };
}
