namespace KX.Game;

/// <summary>The bloom settings of the camera on the same object. The render pipeline reads them.</summary>
/// <remarks>
/// The rendered image doesn't say which object drew which pixel. So the first threshold and intensity apply to all objects: the values
/// for single kinds of objects and for transparency, and the debug views, are only stored for the scripts and levels that set them.
/// </remarks>
public sealed class BloomOptimized : Behaviour
{
    /// <summary>Values of <see cref="hdrMode"/>.</summary>
    public const int HdrOn = 1;
    public const int HdrOff = 2;

    [Spread] public GlowValues values = new() { threshold = 0.9f, thresholdEF = 0.9f, thresholdBg = 0.9f, thresholdChar = 0.9f, alphaThreshold = 0, blurIterations = 2 };

    /// <summary>0 cheap, 1 high.</summary>
    public int quality = 1;

    /// <summary>The blend mode: 0 screen, 1 additive.</summary>
    public int screenBlendMode = 1;

    /// <summary>Whether brightness may exceed white (HDR): 0 as the camera is set, 1 on, 2 off.</summary>
    public int hdrMode;

    /// <summary>The debug view: 0 shows the final image, 1 to 5 the intermediate steps.</summary>
    public int displayMode;
}

/// <summary>Bloom settings, as a value that areas save and restore.</summary>
[Record]
public record struct GlowValues()
{
    // ---- Threshold and intensity -----------------------------------------------------------------------------

    public float threshold = 0.25f;
    public float intensity = 0.75f;

    /// <summary>For effects.</summary>
    public float thresholdEF = 0.25f;
    public float intensityEF = 0.75f;

    /// <summary>Objects with a lower alpha have no bloom.</summary>
    public float alphaThreshold = 0.2f;

    /// <summary>For the background.</summary>
    public float thresholdBg = 0.25f;
    public float intensityBg = 0.75f;

    /// <summary>For characters.</summary>
    public float thresholdChar = 0.25f;
    public float intensityChar = 0.75f;

    // ---- Blur ------------------------------------------------------------------------------------------------

    /// <summary>How far the bloom spreads: a factor on the scatter value of the profile.</summary>
    public float blurSize = 1;

    /// <summary>The number of blur steps: 2 for the softest bloom, and more have no effect.</summary>
    public int blurIterations = 1;

    /// <summary>The blur filter: 0 standard, 1 the alternative.</summary>
    public int blurType;
}
