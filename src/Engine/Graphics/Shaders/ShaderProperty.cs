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

    /// <summary>A texture that a compute program writes.</summary>
    Image,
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

    /// <summary>The type of a buffer's records, or the format of an image.</summary>
    internal string CodeType { get; init; } = "";

    private readonly float[] defaultNumbers = CreateDefault(Kind, Default, Length);

    /// <summary>The numbers that hold when nobody sets any.</summary>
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
