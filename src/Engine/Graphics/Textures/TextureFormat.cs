namespace Engine.Graphics;

/// <summary>How the pixels of a texture or target are laid out.</summary>
[Exposed]
public enum TextureFormat
{
    /// <summary>Eight bits each of red, green, blue and alpha: what a plain picture needs.</summary>
    Rgba8,
    Rgb8,
    R8,
    Rg8,
    R16,
    Rgb565,
    Rgb10A2,
    R16F,
    R32F,
    Rg16F,
    Rgba16F,
    Rgba32F,

    /// <summary>Bright colours in 32 bits, without alpha: what the world is drawn in.</summary>
    R11G11B10F,

    /// <summary>Packed blocks: colour with 1-bit alpha, with smooth alpha, one channel, two channels, and the best of them.</summary>
    Bc1,
    Bc3,
    Bc4,
    Bc5,
    Bc7,

    /// <summary>Depth that is read as a number.</summary>
    Depth,

    /// <summary>Depth that is read as a comparison: how much of the light gets through.</summary>
    ShadowMap,
}
