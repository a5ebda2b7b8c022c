namespace CustomPipeline;

/// <summary>Converts colour settings to the parameters of the grading shader.</summary>
public static class ColorUtils
{
    /// <summary>Returns the perceived brightness of a linear colour.</summary>
    internal static float Luminance(Vector3 light) => Vector3.Dot(light, new Vector3(0.2126729f, 0.7151522f, 0.072175f));

    /// <summary>Returns a tint as a linear colour with a luminance of 1; white for a black tint.</summary>
    internal static Vector3 NormalizeTint(Color tint)
    {
        var light = ((Vector4)tint.ToLinear()).AsVector3();
        float luminance = Luminance(light);
        return luminance > 0 ? light / luminance : Vector3.One;
    }

    public static float StandardIlluminantY(float x) => (2.87f * x) - (3 * x * x) - 0.27509508f;

    /// <summary>Converts CIE xy chromaticity to LMS: the response of the three kinds of cones in the eye.</summary>
    public static Vector3 CIExyToLMS(float x, float y)
    {
        var xyz = new Vector3(x / y, 1, (1 - x - y) / y);
        return new Vector3(
            Vector3.Dot(xyz, new Vector3(0.7328f, 0.4296f, -0.1624f)),
            Vector3.Dot(xyz, new Vector3(-0.7036f, 1.6975f, 0.0061f)),
            Vector3.Dot(xyz, new Vector3(0.003f, 0.0136f, 0.9834f)));
    }

    /// <summary>
    /// Returns the white balance as factors for LMS. Positive temperatures make the image warmer, positive tints more magenta; 0 is
    /// neutral.
    /// </summary>
    public static Vector3 ColorBalanceToLMSCoeffs(float temperature, float tint)
    {
        float warmth = temperature / 65;
        float x = 0.31271f - (warmth * (warmth < 0 ? 0.1f : 0.05f));
        return new Vector3(0.949237f, 1.03542f, 1.08728f) / CIExyToLMS(x, StandardIlluminantY(x) + (tint / 65 * 0.05f));
    }

    public static (Vector4 Lift, Vector4 Gamma, Vector4 Gain) PrepareLiftGammaGain(Vector4 lift, Vector4 gamma, Vector4 gain)
    {
        var (dark, middle, bright) = (Tint(lift, 0.15f), Tint(gamma, 0.8f), Tint(gain, 0.8f));
        var power = middle + new Vector3(gamma.W + 1);
        return (
            new Vector4(dark + new Vector3(lift.W), 0),
            new Vector4(Vector3.One / Vector3.Max(power, new Vector3(0.001f)), 0),
            new Vector4(bright + new Vector3(gain.W + 1), 0));
    }

    public static (Vector4 Shadows, Vector4 Midtones, Vector4 Highlights) PrepareShadowsMidtonesHighlights(Vector4 shadows, Vector4 midtones, Vector4 highlights)
    {
        static Vector4 Prepare(Vector4 value)
        {
            // Darkening has a quarter of the effect of brightening.
            float weight = value.W * (value.W < 0 ? 1 : 4);
            return new Vector4(Vector3.Max(Linear(value) + new Vector3(weight), Vector3.Zero), 0);
        }

        return (Prepare(shadows), Prepare(midtones), Prepare(highlights));
    }

    /// <summary>Returns the offset that shifts the channels towards a colour without changing the luminance.</summary>
    private static Vector3 Tint(Vector4 color, float strength)
    {
        var light = Linear(color) * strength;
        return light - new Vector3(Luminance(light));
    }

    private static Vector3 Linear(Vector4 color) => ((Vector4)((Color)color).ToLinear()).AsVector3();
}
