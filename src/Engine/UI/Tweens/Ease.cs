namespace Engine.UI.Tweens;

/// <summary>How a movement gathers and loses speed. Each takes a share of the time to a share of the way.</summary>
public static class Ease
{
    public static readonly Func<float, float> Linear = static t => t;

    /// <summary>Starts at once and comes to rest softly: for what answers the player.</summary>
    public static readonly Func<float, float> Out = static t => 1 - ((1 - t) * (1 - t) * (1 - t));

    public static readonly Func<float, float> In = static t => t * t * t;

    /// <summary>Gathers speed and loses it: for what moves by itself.</summary>
    public static readonly Func<float, float> InOut = static t => t < 0.5f ? 4 * t * t * t : 1 - (MathF.Pow(2 - (2 * t), 3) / 2);

    /// <summary>Goes a little too far and settles back.</summary>
    public static readonly Func<float, float> Back = static t => 1 + (2.2f * MathF.Pow(t - 1, 3)) + (1.2f * MathF.Pow(t - 1, 2));
}
