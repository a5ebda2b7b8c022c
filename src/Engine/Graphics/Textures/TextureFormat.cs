namespace Engine.Graphics;

/// <summary>The pixel format of a texture or render target.</summary>
[Exposed]
public enum TextureFormat
{
    /// <summary>8 bits each for red, green, blue and alpha: the usual format for images.</summary>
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

    /// <summary>HDR colours in 32 bits, without alpha: the usual format for rendering the scene.</summary>
    R11G11B10F,

    /// <summary>
    /// Block compression. Bc1: colour with 1-bit alpha. Bc3: colour with smooth alpha. Bc4: one channel. Bc5: two channels. Bc7: colour in the best
    /// quality.
    /// </summary>
    Bc1,
    Bc3,
    Bc4,
    Bc5,
    Bc7,

    /// <summary>A depth buffer that shaders read as a number.</summary>
    Depth,

    /// <summary>A depth buffer that shaders read as a comparison: the fraction of light that passes.</summary>
    ShadowMap,
}
