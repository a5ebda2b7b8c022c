using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A render target: a texture that can be drawn into.</summary>
/// <remarks>Allocated on first use. Sizes below 1 count as 1, so that a minimised window needs no special handling.</remarks>
[Exposed]
public sealed class RenderTexture : Texture
{
    private RenderTextureDescription description;
    private GlHandle? drawn;
    private GlHandle? depth;
    private bool stale;

    public RenderTexture(RenderTextureDescription description)
    {
        Description = description;
        Wrap = TextureWrap.Clamp;
    }

    public RenderTexture(int width, int height, TextureFormat format = TextureFormat.Rgba8, int depthBits = 0)
        : this(new RenderTextureDescription(width, height, format, depthBits))
    {
    }

    /// <summary>Size, format and other settings. Setting them always discards the content, even if they are equal.</summary>
    public RenderTextureDescription Description
    {
        get => description;
        set
        {
            Release();
            description = value with { Width = Math.Max(1, value.Width), Height = Math.Max(1, value.Height), Samples = Math.Max(1, value.Samples) };
            Width = description.Width;
            Height = description.Height;
            Format = description.Format;
            MipCount = description.Mips ? 1 + BitOperations.Log2((uint)Math.Max(Width, Height)) : 1;
        }
    }

    public bool IsDepth => Format is TextureFormat.Depth or TextureFormat.ShadowMap;

    public bool IsCreated => Handle is not null;

    public override long MemoryEstimate => IsCreated
        ? (long)FormatTable.Of(Format).SizeOf(Width, Height) * description.Samples * (MipCount > 1 ? 4 : 3) / 3 + (depth is null ? 0 : 4L * Width * Height * description.Samples)
        : 0;

    /// <summary>The OpenGL texture to draw into: the multisampled one, if there is one.</summary>
    internal uint DrawnName
    {
        get
        {
            Create();
            return (drawn ?? Handle!).Name;
        }
    }

    /// <summary>The OpenGL texture with the depth buffer: <see cref="DrawnName"/> for a depth format; 0 if there is no depth buffer.</summary>
    internal uint DepthName
    {
        get
        {
            Create();
            return IsDepth ? DrawnName : depth?.Name ?? 0;
        }
    }

    /// <summary>Rents a target from the pool. Its content is undefined.</summary>
    public static RenderTexture GetTemporary(RenderTextureDescription description, TextureFilter filter = TextureFilter.Bilinear, string name = "") =>
        RenderTexturePool.Take(description, filter, name);

    /// <summary>Returns a target to the pool; null is ignored.</summary>
    public static void ReleaseTemporary(RenderTexture? texture) => RenderTexturePool.Return(texture);

    /// <summary>Allocates the GPU memory now instead of on first use.</summary>
    public void Create()
    {
        if (Handle is null) CreateAll();
    }

    /// <summary>Frees the GPU memory. It is allocated again on the next use.</summary>
    public void Free() => Release();

    internal void MarkDrawn() => stale = true;

    internal uint ReadyFramebuffer()
    {
        Ready();
        return Framebuffers.Get(Handle!.Name, IsDepth);
    }

    private protected override void Prepare()
    {
        Create();
        if (!stale) return;
        stale = false;
        if (drawn is not null) Resolve();
        if (MipCount > 1) GraphicsDevice.Gl.GenerateTextureMipmap(Handle!.Name);
    }

    protected override void Release()
    {
        base.Release();
        drawn?.Free();
        depth?.Free();
        drawn = depth = null;
        stale = false;
    }

    private void CreateAll()
    {
        var format = IsDepth ? DepthFormat() : FormatTable.Of(Format).Internal(description.IsEncoded);
        var gl = GraphicsDevice.Gl;
        CreateHandle(TextureTarget.Texture2D);
        if (UsesWindowByteOrder) CreateLikeWindow(gl);
        else gl.TextureStorage2D(Handle!.Name, (uint)MipCount, (SizedInternalFormat)format, (uint)Width, (uint)Height);
        if (Format == TextureFormat.ShadowMap) SetComparison(true);
        if (description.Samples > 1) drawn = CreateDrawn(format);
        if (!IsDepth && description.DepthBits > 0) depth = CreateDrawn(InternalFormat.Depth24Stencil8);
    }

    /// <summary>Whether to create the texture with the window's byte order, so that a software renderer can copy it there in half the time.</summary>
    private bool UsesWindowByteOrder => GraphicsDevice.IsSoftware && Format == TextureFormat.Rgba8 && MipCount == 1 && description is { IsEncoded: false, RandomWrite: false };

    private unsafe void CreateLikeWindow(GL gl)
    {
        RenderState.BindTexture(0, Handle!.Name);
        gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.Rgba, (uint)Width, (uint)Height, 0, PixelFormat.Bgra, PixelType.UnsignedInt8888Rev, null);
        gl.TextureParameter(Handle.Name, TextureParameterName.TextureMaxLevel, 0);
    }

    /// <summary>Sets whether shaders read the result of a depth comparison, as for shadows, or the depth value.</summary>
    internal void SetComparison(bool compare)
    {
        Create();
        GraphicsDevice.Gl.TextureParameter(Handle!.Name, TextureParameterName.TextureCompareMode, (int)(compare ? GLEnum.CompareRefToTexture : GLEnum.None));
        GraphicsDevice.Gl.TextureParameter(Handle.Name, TextureParameterName.TextureCompareFunc, (int)GLEnum.Lequal);
    }

    private InternalFormat DepthFormat() => (Format, description.DepthBits) switch
    {
        (TextureFormat.ShadowMap, <= 16) => InternalFormat.DepthComponent16,
        (TextureFormat.ShadowMap, <= 24) => InternalFormat.DepthComponent24,
        (TextureFormat.ShadowMap, _) => InternalFormat.DepthComponent32f,
        _ => InternalFormat.Depth24Stencil8,
    };

    private GlHandle CreateDrawn(InternalFormat format)
    {
        var gl = GraphicsDevice.Gl;
        bool several = description.Samples > 1;
        var made = new GlHandle(GlKind.Texture, gl.CreateTexture(several ? TextureTarget.Texture2DMultisample : TextureTarget.Texture2D));
        if (several) gl.TextureStorage2DMultisample(made.Name, (uint)Math.Min(description.Samples, GraphicsDevice.MaxSamples), (SizedInternalFormat)format, (uint)Width, (uint)Height, true);
        else gl.TextureStorage2D(made.Name, 1, (SizedInternalFormat)format, (uint)Width, (uint)Height);
        return made;
    }

    private void Resolve()
    {
        var mask = IsDepth ? ClearBufferMask.DepthBufferBit : ClearBufferMask.ColorBufferBit;
        var whole = new Rect(0, 0, Width, Height);
        RenderState.Copy(Framebuffers.Get(drawn!.Name, IsDepth), whole, Framebuffers.Get(Handle!.Name, IsDepth), whole, mask, BlitFramebufferFilter.Nearest, description.IsEncoded);
    }
}
