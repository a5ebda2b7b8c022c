namespace CustomPipeline;

/// <summary>The pass indices of a shader for full-screen image effects. The client itself doesn't use them.</summary>
public static class GIEPass
{
    public const int BloomCull = 0;
    public const int BloomBlur = 1;
    public const int BloomBlend = 2;
    public const int HeightFog = 3;
    public const int RadialBlur = 4;
    public const int RadialBlurLerp = 5;
    public const int BilateralBlur = 6;
    public const int FinalBlit = 7;
}
