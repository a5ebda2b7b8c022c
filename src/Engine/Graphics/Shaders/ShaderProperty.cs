namespace Engine.Graphics;

/// <summary>The type of a shader property.</summary>
public enum ShaderPropertyKind
{
    Float,
    Int,
    Vector,
    Color,
    Matrix,
    Texture,
    CubeTexture,

    /// <summary>A texture that a compute shader writes.</summary>
    Image,
    Buffer,
}

/// <summary>A property of a shader that materials set, with its default value.</summary>
/// <param name="Length">The length of an array; 1 for a single value.</param>
/// <param name="IsInstanced">Whether each instance of a draw call can have its own value.</param>
/// <param name="DefaultTexture">"white", "black", "grey", "clear" or "normal".</param>
public sealed record ShaderProperty(PropertyId Id, ShaderPropertyKind Kind, Vector4 Default = default, int Length = 1, bool IsInstanced = false,
    string DefaultTexture = "white")
{
    public string Name => Id.Name;

    public bool IsTexture => Kind is ShaderPropertyKind.Texture or ShaderPropertyKind.CubeTexture;

    internal bool IsNumber => Kind < ShaderPropertyKind.Texture;

    /// <summary>The GLSL type of a buffer's elements, or the format of an image; empty for other properties.</summary>
    internal string CodeType { get; init; } = "";

    private readonly float[] defaultNumbers = CreateDefault(Kind, Default, Length);

    /// <summary>Returns the numbers of the default value, and their type.</summary>
    internal ReadOnlySpan<float> DefaultNumbers(out ValueKind kind)
    {
        kind = Kind switch
        {
            ShaderPropertyKind.Vector => ValueKind.Vector,
            ShaderPropertyKind.Color => ValueKind.Color,
            ShaderPropertyKind.Matrix => ValueKind.Matrix,
            _ => ValueKind.Float,
        };
        return defaultNumbers;
    }

    private static float[] CreateDefault(ShaderPropertyKind kind, Vector4 value, int length)
    {
        float[] one = kind switch
        {
            ShaderPropertyKind.Float or ShaderPropertyKind.Int => [value.X],
            ShaderPropertyKind.Matrix => [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1],
            _ => [value.X, value.Y, value.Z, value.W],
        };
        return [.. Enumerable.Repeat(one, length).SelectMany(static numbers => numbers)];
    }
}
