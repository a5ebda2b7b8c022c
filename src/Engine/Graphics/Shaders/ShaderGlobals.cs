/*
 * Holds the one block of shader values and the one set of enabled keywords that the whole process
 * shares. The typed setters and getters only forward to that block, while the keyword methods meet
 * in SetKeyword, which changes the set and counts the change in KeywordVersion. Code that derives
 * something from the keywords can remember the version and compare two numbers instead of two
 * sets. The version starts at 1, so a remembered 0 counts as out of date at first.
 */
namespace Engine.Graphics;

/// <summary>Shader values and keywords for all shaders. For a property of a material, the material's own value takes precedence.</summary>
[Exposed]
public static class ShaderGlobals
{
    /// <summary>
    /// Ordinal comparison makes keywords case-sensitive.
    /// </summary>
    private static readonly HashSet<string> keywords = new(StringComparer.Ordinal);

    internal static MaterialBlock Values { get; } = new() { IsGlobal = true };

    /// <summary>
    /// This is the live set, not a copy. Change it through SetKeyword, because a direct change
    /// would leave KeywordVersion as it was.
    /// </summary>
    internal static HashSet<string> Keywords => keywords;

    /// <summary>Increases whenever a keyword is enabled or disabled.</summary>
    internal static int KeywordVersion { get; private set; } = 1;

    public static void SetFloat(PropertyId id, float value) => Values.SetFloat(id, value);

    public static void SetInt(PropertyId id, int value) => Values.SetInt(id, value);

    public static void SetVector(PropertyId id, Vector4 value) => Values.SetVector(id, value);

    public static void SetColor(PropertyId id, Color value) => Values.SetColor(id, value);

    public static void SetMatrix(PropertyId id, in Matrix4x4 value) => Values.SetMatrix(id, value);

    public static void SetTexture(PropertyId id, Texture? value) => Values.SetTexture(id, value);

    public static void SetBuffer(PropertyId id, GraphicsBuffer? value) => Values.SetBuffer(id, value);

    public static void SetFloats(PropertyId id, ReadOnlySpan<float> values) => Values.SetFloats(id, values);

    public static void SetVectors(PropertyId id, ReadOnlySpan<Vector4> values) => Values.SetVectors(id, values);

    public static void SetMatrices(PropertyId id, ReadOnlySpan<Matrix4x4> values) => Values.SetMatrices(id, values);

    public static float GetFloat(PropertyId id) => Values.GetFloat(id);

    public static int GetInt(PropertyId id) => Values.GetInt(id);

    public static Vector4 GetVector(PropertyId id) => Values.GetVector(id);

    public static Color GetColor(PropertyId id) => Values.GetColor(id);

    public static Matrix4x4 GetMatrix(PropertyId id) => Values.GetMatrix(id);

    public static Texture? GetTexture(PropertyId id) => Values.GetTexture(id);

    public static void EnableKeyword(string keyword) => SetKeyword(keyword, true);

    public static void DisableKeyword(string keyword) => SetKeyword(keyword, false);

    public static void SetKeyword(string keyword, bool on)
    {
        // Add and Remove return true only if the set really changed. Enabling a keyword twice
        // therefore raises the version once, and disabling an absent one doesn't raise it.
        if (on ? keywords.Add(keyword) : keywords.Remove(keyword)) KeywordVersion++;
    }

    public static bool IsKeywordEnabled(string keyword) => keywords.Contains(keyword);
}
