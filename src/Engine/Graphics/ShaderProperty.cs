namespace Engine.Graphics;

/// <summary>What a shader takes under a name.</summary>
public enum ShaderPropertyKind
{
    Float,
    Int,
    Vector,
    Color,
    Matrix,
    Texture,
    CubeTexture,
    Buffer,
}

/// <summary>A value that a shader leaves to its materials, with what it is when nobody sets it.</summary>
/// <param name="Length">How many there are of an array; 1 for a single value.</param>
/// <param name="IsInstanced">Each instance of one draw may have its own.</param>
/// <param name="DefaultTexture">"white", "black", "grey", "clear" or "normal".</param>
public sealed record ShaderProperty(PropertyId Id, ShaderPropertyKind Kind, Vector4 Default = default, int Length = 1, bool IsInstanced = false,
    string DefaultTexture = "white")
{
    public string Name => Id.Name;

    public bool IsTexture => Kind is ShaderPropertyKind.Texture or ShaderPropertyKind.CubeTexture;

    internal bool IsNumber => Kind < ShaderPropertyKind.Texture;

    /// <summary>The type that shader code sees; records for a buffer are named there.</summary>
    internal string CodeType { get; init; } = "";
}
