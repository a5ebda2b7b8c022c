namespace KX.Game;

/// <summary>How bright things glow in the picture of the camera on the same object. The pipeline reads it.</summary>
/// <remarks>
/// A finished picture doesn't say who drew which pixel. So all things glow alike, by the first threshold and intensity: what
/// there is for single kinds, for see-through things, and to show their steps is only kept for the scripts and levels that set it.
/// </remarks>
public sealed class BloomOptimized : Behaviour
{
    /// <summary>Values of <see cref="hdrMode"/>.</summary>
    public const int HdrOn = 1;
    public const int HdrOff = 2;

    [Spread] public GlowValues values = new() { threshold = 0.9f, thresholdEF = 0.9f, thresholdBg = 0.9f, thresholdChar = 0.9f, alphaThreshold = 0, blurIterations = 2 };

    /// <summary>0 cheap, 1 high.</summary>
    public int quality = 1;

    /// <summary>0 lightens the picture, 1 adds to it.</summary>
    public int screenBlendMode = 1;

    /// <summary>Whether brightness goes beyond white: 0 as the camera has it, 1 on, 2 off.</summary>
    public int hdrMode;

    /// <summary>0 shows the picture, 1 to 5 the steps on the way to it.</summary>
    public int displayMode;
}

/// <summary>How things glow, as a value that areas keep and put back.</summary>
[Record]
public record struct GlowValues()
{
    // ---- From which brightness on, and how strongly ----------------------------------------------------------

    public float threshold = 0.25f;
    public float intensity = 0.75f;

    /// <summary>For effects.</summary>
    public float thresholdEF = 0.25f;
    public float intensityEF = 0.75f;

    /// <summary>Things more see-through than this don't glow.</summary>
    public float alphaThreshold = 0.2f;

    /// <summary>For the background.</summary>
    public float thresholdBg = 0.25f;
    public float intensityBg = 0.75f;

    /// <summary>For characters.</summary>
    public float thresholdChar = 0.25f;
    public float intensityChar = 0.75f;

    // ---- How it is drawn -------------------------------------------------------------------------------------

    /// <summary>How far the glow reaches, beside what the profile has it.</summary>
    public float blurSize = 1;

    /// <summary>How often it is spread: 2 for all its softness.</summary>
    public int blurIterations = 1;

    /// <summary>0 standard, 1 the other one.</summary>
    public int blurType;
}
