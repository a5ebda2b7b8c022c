namespace Engine.Graphics;

/// <summary>How a texture is read between its pixels.</summary>
[Exposed]
public enum TextureFilter
{
    /// <summary>The nearest pixel.</summary>
    Point,
    Bilinear,

    /// <summary>Between mip levels too.</summary>
    Trilinear,
}

/// <summary>How a texture goes on beyond its edges.</summary>
[Exposed]
public enum TextureWrap
{
    Repeat,
    Clamp,
    Mirror,
}
