namespace Engine.Graphics;

/// <summary>The filtering between the pixels of a texture.</summary>
[Exposed]
public enum TextureFilter
{
    /// <summary>Nearest neighbour.</summary>
    Point,
    Bilinear,

    /// <summary>Like <see cref="Bilinear"/>, and also between mipmap levels.</summary>
    Trilinear,
}

/// <summary>The continuation of a texture beyond its edges.</summary>
[Exposed]
public enum TextureWrap
{
    Repeat,
    Clamp,
    Mirror,
}
