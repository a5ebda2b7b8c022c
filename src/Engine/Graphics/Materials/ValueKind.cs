namespace Engine.Graphics;

/// <summary>The type with which a shader value was set.</summary>
internal enum ValueKind : byte
{
    Float,
    Int,
    Vector,

    /// <summary>Stored in sRGB; shaders receive it in linear light.</summary>
    Color,
    Matrix,
    Texture,
    Buffer,
}
