namespace CustomPipeline;

/// <summary>What the chosen quality level makes of the pipeline's settings.</summary>
internal static class PictureQuality
{
    private static bool IsLowest => Quality.Level == 0;

    /// <summary>The lowest level draws the world in fewer pixels: the interface over it stays sharp.</summary>
    public static float SceneScale => IsLowest ? 0.7f : 1;

    public static bool HasBloom => !IsLowest;

    public static bool HasSoftShadows => !IsLowest;

    public static int Cascades(int wanted) => Math.Clamp(wanted, 1, Math.Min(Quality.Current.ShadowCascades, Engine.Rendering.ShadowValues.Squares));

    public static float ShadowDistance(float wanted) => MathF.Min(wanted, Quality.Current.ShadowDistance);
}
