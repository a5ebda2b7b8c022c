using Engine.Graphics;

namespace CustomPipeline;

/// <summary>Tells the shaders of the fog that lies in the hollows.</summary>
internal static class HeightFog
{
    private const float MinDepth = 0.01f;

    private static readonly PropertyId parameters = KeywordStrings.HeightFogParams;
    private static readonly PropertyId tint = KeywordStrings.HeightFogColor;

    /// <param name="low">Up to here it is as thick as the colour's alpha says.</param>
    /// <param name="high">From here on there is none.</param>
    /// <returns>Both heights, and what takes a height to 0 at the low and 1 at the high one: scale and offset.</returns>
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
