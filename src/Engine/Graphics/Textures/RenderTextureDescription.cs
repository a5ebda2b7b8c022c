namespace Engine.Graphics;

/// <summary>What a target is made like.</summary>
public record struct RenderTextureDescription(int Width, int Height, TextureFormat Format = TextureFormat.Rgba8, int DepthBits = 0, int Samples = 1)
{
    /// <summary>Colours are stored encoded: shaders read and write linear ones all the same.</summary>
    public bool IsEncoded { get; set; }

    /// <summary>Compute programs may write into it.</summary>
    public bool RandomWrite { get; set; }

    /// <summary>Keeps smaller copies, made anew after each drawing.</summary>
    public bool Mips { get; set; }
}
