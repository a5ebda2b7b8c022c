namespace Engine.UI.Tweens;

/// <summary>Easing functions: each maps the elapsed time, 0 to 1, to the progress of an animation.</summary>
public static class Ease
{
    public static readonly Func<float, float> Linear = static t => t;

    /// <summary>An easing function that starts at full speed and slows down.</summary>
    public static readonly Func<float, float> Out = static t => 1 - ((1 - t) * (1 - t) * (1 - t));

    public static readonly Func<float, float> In = static t => t * t * t;

    /// <summary>An easing function that accelerates, then slows down.</summary>
    public static readonly Func<float, float> InOut = static t => t < 0.5f ? 4 * t * t * t : 1 - (MathF.Pow(2 - (2 * t), 3) / 2);

    /// <summary>An easing function that overshoots the end slightly and returns.</summary>
    public static readonly Func<float, float> Back = static t => 1 + (2.2f * MathF.Pow(t - 1, 3)) + (1.2f * MathF.Pow(t - 1, 2));
}
