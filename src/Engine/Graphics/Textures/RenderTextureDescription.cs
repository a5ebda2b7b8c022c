namespace Engine.Graphics;

/// <summary>The settings of a render target.</summary>
/// <param name="DepthBits">The precision of a shadow map. For a colour format, any value above 0 adds a depth and stencil buffer.</param>
/// <param name="Samples">The number of samples per pixel for anti-aliasing (MSAA); 1 for none.</param>
public record struct RenderTextureDescription(int Width, int Height, TextureFormat Format = TextureFormat.Rgba8, int DepthBits = 0, int Samples = 1)
{
    /// <summary>Whether colours are stored in sRGB. Shaders still read and write linear ones.</summary>
    public bool IsEncoded { get; set; }

    /// <summary>Whether compute shaders write to the texture.</summary>
    public bool RandomWrite { get; set; }

    /// <summary>Whether the texture has mipmaps, which are regenerated after drawing.</summary>
    public bool Mips { get; set; }
}
