using Engine.Graphics;

namespace CustomPipeline;

/// <summary>Sets the shader globals for height fog, which lies in valleys and hollows.</summary>
internal static class HeightFog
{
    private const float MinDepth = 0.01f;

    private static readonly PropertyId parameters = KeywordStrings.HeightFogParams;
    private static readonly PropertyId tint = KeywordStrings.HeightFogColor;

    /// <summary>Sets the shader globals.</summary>
    /// <param name="low">
    /// The height in metres below which the fog has its full density. Lowered if it isn't at least a centimetre below <paramref name="high"/>.
    /// </param>
    /// <param name="high">The height in metres above which there is no fog.</param>
    /// <param name="color">Its alpha is the full density.</param>
    /// <returns>The two heights, then the scale and offset that convert a height to a fraction: 0 at the low one, 1 at the high one.</returns>
    public static Vector4 Publish(float low, float high, Color color)
    {
        low = MathF.Min(low, high - MinDepth);
        float scale = 1 / (high - low);
        var values = new Vector4(low, high, scale, 1 - (scale * high));
        ShaderGlobals.SetVector(parameters, values);
        ShaderGlobals.SetColor(tint, color);
        return values;
    }
}
