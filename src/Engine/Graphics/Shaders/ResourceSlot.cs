namespace Engine.Graphics;

/// <summary>A texture, image or buffer of a program, with its binding point.</summary>
/// <param name="Type">The GLSL type; for an image, its format.</param>
/// <param name="Default">The name of the default texture, for when none is set.</param>
internal readonly record struct ResourceSlot(PropertyId Id, int Place, string Type, string Default)
{
    /// <summary>The GLSL type of a shadow map.</summary>
    public const string ShadowMap = "sampler2DShadow";

    public bool IsShadow { get; } = Type == ShadowMap;

    public bool IsCube { get; } = Type == "samplerCube";
}
