/*
 * Carries bloom settings as one value: Of reads them from a BloomOptimized and ApplyTo writes them
 * back. As a struct, a kept copy doesn't follow later changes of the component.
 */
using KX.Game;

namespace KX;

/// <summary>How things glow, as a value that can be kept and put back.</summary>
[Record]
public record struct GlowValues()
{
    /// <summary>
    /// The initial values apply only with new GlowValues(); default(GlowValues) and new array
    /// elements are all zero.
    /// </summary>
    public float threshold = 0.25f;
    public float intensity = 0.75f;
    public float thresholdEF = 0.25f;
    public float intensityEF = 0.75f;
    public float alphaThreshold = 0.2f;
    public float thresholdBg = 0.25f;
    public float intensityBg = 0.75f;
    public float thresholdChar = 0.25f;
    public float intensityChar = 0.75f;
    public float blurSize = 1;
    public int blurIterations = 1;
    public int blurType = 0;

    /// <summary>
    /// A setting missing here would get its initial value from above, not the component's.
    /// </summary>
    public static GlowValues Of(BloomOptimized bloom) => new()
    {
        threshold = bloom.threshold,
        intensity = bloom.intensity,
        thresholdEF = bloom.thresholdEF,
        intensityEF = bloom.intensityEF,
        alphaThreshold = bloom.alphaThreshold,
        thresholdBg = bloom.thresholdBg,
        intensityBg = bloom.intensityBg,
        thresholdChar = bloom.thresholdChar,
        intensityChar = bloom.intensityChar,
        blurSize = bloom.blurSize,
        blurIterations = bloom.blurIterations,
        blurType = bloom.blurType,
    };

    /// <summary>
    /// A setting missing here would keep the component's present value. Enabled isn't included, so
    /// callers switch it themselves.
    /// </summary>
    public readonly void ApplyTo(BloomOptimized bloom)
    {
        (bloom.threshold, bloom.intensity, bloom.thresholdEF, bloom.intensityEF) = (threshold, intensity, thresholdEF, intensityEF);
        (bloom.thresholdBg, bloom.intensityBg, bloom.thresholdChar, bloom.intensityChar) = (thresholdBg, intensityBg, thresholdChar, intensityChar);
        (bloom.alphaThreshold, bloom.blurSize, bloom.blurIterations, bloom.blurType) = (alphaThreshold, blurSize, blurIterations, blurType);
    }
}
