namespace KX.Game;

/// <summary>The bloom settings of the camera on the same object. They override those of the scene and the profile.</summary>
/// <remarks>
/// The bloom is calculated from the rendered image, so one <see cref="GlowValues.threshold"/> and <see cref="GlowValues.intensity"/> apply to all
/// objects. The values for single kinds of objects and for transparency, and the debug views, have no effect: they are only stored for scripts and
/// levels.
/// </remarks>
public sealed class BloomOptimized : Behaviour
{
    /// <summary>A value of <see cref="hdrMode"/>: brightness above white increases the bloom, as by default.</summary>
    public const int HdrOn = 1;

    /// <summary>A value of <see cref="hdrMode"/>: brightness above white doesn't increase the bloom.</summary>
    public const int HdrOff = 2;

    [Spread] public GlowValues values = new() { threshold = 0.9f, thresholdEF = 0.9f, thresholdBg = 0.9f, thresholdChar = 0.9f, alphaThreshold = 0, blurIterations = 2 };

    /// <summary>The resolution of the bloom: 0 low, 1 high.</summary>
    public int quality = 1;

    /// <summary>The blend mode: 0 screen, 1 additive.</summary>
    public int screenBlendMode = 1;

    /// <summary>With <see cref="HdrOff"/>, brightness above white doesn't increase the bloom. Other values have no effect.</summary>
    public int hdrMode;

    /// <summary>The debug view, from 0 (the final image) to 5. Only stored, without an effect.</summary>
    public int displayMode;
}

/// <summary>The values of <see cref="BloomOptimized"/> that a <c>BloomArea</c> replaces while the hero is in it.</summary>
[Record]
public record struct GlowValues()
{
    // ---- Threshold and intensity -----------------------------------------------------------------------------

    public float threshold = 0.25f;
    public float intensity = 0.75f;

    /// <summary>The bloom threshold for effects. Only stored, like all values for single kinds of objects.</summary>
    public float thresholdEF = 0.25f;
    public float intensityEF = 0.75f;

    /// <summary>The alpha below which objects would have no bloom. Only stored, without an effect.</summary>
    public float alphaThreshold = 0.2f;

    /// <summary>The bloom threshold for the background. Only stored, without an effect.</summary>
    public float thresholdBg = 0.25f;
    public float intensityBg = 0.75f;

    /// <summary>The bloom threshold for characters. Only stored, without an effect.</summary>
    public float thresholdChar = 0.25f;
    public float intensityChar = 0.75f;

    // ---- Blur ------------------------------------------------------------------------------------------------

    /// <summary>How far the bloom spreads: a factor on the scatter value of the profile.</summary>
    public float blurSize = 1;

    /// <summary>How wide the bloom is blurred, in steps from 0 to 2. Higher values count as 2.</summary>
    public int blurIterations = 1;

    /// <summary>The blur filter of the bloom: 0 standard, 1 the alternative. Only stored, without an effect.</summary>
    public int blurType;
}
