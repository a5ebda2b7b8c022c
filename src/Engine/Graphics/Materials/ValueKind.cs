namespace Engine.Graphics;

/// <summary>What a value for shaders was set as.</summary>
internal enum ValueKind : byte
{
    Float,
    Int,
    Vector,

    /// <summary>Kept as it was set, encoded; shaders get it in amounts of light.</summary>
    Color,
    Matrix,
    Texture,
    Buffer,
}
