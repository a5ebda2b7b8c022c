namespace Engine.Graphics;

/// <summary>A texture, image or buffer that a program uses, and the place where it looks for it.</summary>
/// <param name="Type">As the code declares it; for an image, its format.</param>
/// <param name="Default">What is read where nothing was set.</param>
internal readonly record struct ResourceSlot(PropertyId Id, int Place, string Type, string Default)
{
    /// <summary>The type of a map of shadows.</summary>
    public const string ShadowMap = "sampler2DShadow";

    public bool IsShadow { get; } = Type == ShadowMap;

    public bool IsCube { get; } = Type == "samplerCube";
}
