/*
 * Holds a colour as four floats, and parses, mixes, scales and converts it. Components stay in
 * sRGB encoding unless a caller asks for ToLinear, and ToEncoded reverses that. Nothing here
 * clamps the components, so HDR values survive arithmetic. The Vector4 conversions let Lerp use
 * vector maths.
 */
namespace Engine.Maths;

/// <summary>A colour in sRGB encoding (not linear), with alpha. 0 to 1, or brighter (HDR).</summary>
[Exposed]
public record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Clear = new(0, 0, 0, 0);
    public static readonly Color Grey = new(0.5f, 0.5f, 0.5f);
    public static readonly Color Red = new(1, 0, 0);
    public static readonly Color Green = new(0, 1, 0);
    public static readonly Color Blue = new(0, 0, 1);
    public static readonly Color Yellow = new(1, 0.92f, 0.016f);

    /// <summary>Converts from sRGB to linear light. Alpha stays.</summary>
    public readonly Color ToLinear() => new(ToLinear(R), ToLinear(G), ToLinear(B), A);

    public readonly Color ToEncoded() => new(ToEncoded(R), ToEncoded(G), ToEncoded(B), A);

    public readonly Color WithAlpha(float alpha) => this with { A = alpha };

    /// <summary>
    /// Blends the encoded values, alpha included, not linear light; t outside 0 to 1 gives an end
    /// colour.
    /// </summary>
    public static Color Lerp(Color from, Color to, float t) =>
        (Color)Vector4.Lerp(from, to, Math.Clamp(t, 0, 1));

    /// <summary>Parses "#RRGGBB" or "#RRGGBBAA", with or without the hash. The colour is white if the text is invalid.</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        color = White;
        text = text.TrimStart('#');
        if (text.Length is not (6 or 8) || !uint.TryParse(text, System.Globalization.NumberStyles.HexNumber, null, out uint bits)) return false;
        // Six digits lack alpha, so they move up a byte and get an opaque one: FF8000 becomes
        // FF8000FF.
        if (text.Length == 6) bits = (bits << 8) | 0xFF;
        color = new Color32((byte)(bits >> 24), (byte)(bits >> 16), (byte)(bits >> 8), (byte)bits);
        return true;
    }

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    /// <summary>
    /// Scales alpha too: White * 0.5f is half transparent.
    /// </summary>
    public static Color operator *(Color color, float factor) =>
        new(color.R * factor, color.G * factor, color.B * factor, color.A * factor);

    public static implicit operator Vector4(Color color) => new(color.R, color.G, color.B, color.A);

    public static explicit operator Color(Vector4 vector) => new(vector.X, vector.Y, vector.Z, vector.W);

    private static float ToLinear(float value) =>
        value <= 0.04045f ? value / 12.92f : MathF.Pow((value + 0.055f) / 1.055f, 2.4f);

    /// <summary>
    /// Inverts the private ToLinear; the limits match, as 0.0031308 * 12.92 is about 0.04045.
    /// Negative values take the straight branch, since MathF.Pow would return NaN for them.
    /// </summary>
    private static float ToEncoded(float value) =>
        value <= 0.0031308f ? value * 12.92f : (1.055f * MathF.Pow(value, 1 / 2.4f)) - 0.055f;
}
