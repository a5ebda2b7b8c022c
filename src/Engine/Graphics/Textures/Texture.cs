using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A texture: an image on the GPU that shaders can read.</summary>
[Exposed]
public abstract class Texture : EngineObject
{
    private TextureFilter filter = TextureFilter.Bilinear;
    private TextureWrap wrap = TextureWrap.Repeat;
    private int anisotropy = 1;
    private bool samplingChanged = true;

    /// <summary>Increases whenever a graphics quality level is set.</summary>
    private static int qualityVersion = 1;
    private static int skippedMips = Quality.Current.TextureLimit;
    private int sampledFor;

    static Texture() => Quality.Changed += static applySlowChanges =>
    {
        if (applySlowChanges) skippedMips = Quality.Current.TextureLimit;
        qualityVersion++;
    };

    [Exposed] public int Width { get; protected set; }

    [Exposed] public int Height { get; protected set; }

    public TextureFormat Format { get; protected set; }

    public int MipCount { get; protected set; } = 1;

    [Exposed]
    public TextureFilter Filter
    {
        get => filter;
        set
        {
            samplingChanged |= filter != value;
            filter = value;
        }
    }

    [Exposed]
    public TextureWrap Wrap
    {
        get => wrap;
        set
        {
            samplingChanged |= wrap != value;
            wrap = value;
        }
    }

    /// <summary>The maximum anisotropy of filtering, 1 (off) to 16. Keeps surfaces sharp when they are seen at a flat angle.</summary>
    public int Anisotropy
    {
        get => anisotropy;
        set
        {
            samplingChanged |= anisotropy != value;
            anisotropy = Math.Clamp(value, 1, 16);
        }
    }

    internal GlHandle? Handle { get; set; }

    /// <summary>Returns the OpenGL texture, after creating it or uploading changes if necessary; 0 if this texture was destroyed.</summary>
    internal uint Ready()
    {
        if (IsDestroyed) return 0;
        Prepare();
        if (Handle is not { } handle) return 0;
        if (samplingChanged || sampledFor != qualityVersion) ApplySampling(handle.Name);
        return handle.Name;
    }

    /// <summary>Whether shaders skip the largest mipmap levels at a lower texture quality. These stay in GPU memory.</summary>
    private protected virtual bool CanSkipMips => false;

    /// <summary>Creates the texture on the GPU or uploads changes, if necessary.</summary>
    private protected abstract void Prepare();

    private protected void CreateHandle(TextureTarget target)
    {
        Handle?.Free();
        Handle = new GlHandle(GlKind.Texture, GraphicsDevice.Gl.CreateTexture(target));
        samplingChanged = true;
    }

    protected override void Release()
    {
        Handle?.Free();
        Handle = null;
    }

    private void ApplySampling(uint name)
    {
        var gl = GraphicsDevice.Gl;
        samplingChanged = false;
        sampledFor = qualityVersion;
        var near = filter == TextureFilter.Point ? GLEnum.Nearest : GLEnum.Linear;
        var far = (filter, MipCount > 1) switch
        {
            (TextureFilter.Point, true) => GLEnum.NearestMipmapNearest,
            (TextureFilter.Bilinear, true) => GLEnum.LinearMipmapNearest,
            (TextureFilter.Trilinear, true) => GLEnum.LinearMipmapLinear,
            _ => near,
        };
        var edge = wrap switch
        {
            TextureWrap.Repeat => GLEnum.Repeat,
            TextureWrap.Mirror => GLEnum.MirroredRepeat,
            _ => GLEnum.ClampToEdge,
        };
        gl.TextureParameter(name, TextureParameterName.TextureMagFilter, (int)near);
        gl.TextureParameter(name, TextureParameterName.TextureMinFilter, (int)far);
        gl.TextureParameter(name, TextureParameterName.TextureWrapS, (int)edge);
        gl.TextureParameter(name, TextureParameterName.TextureWrapT, (int)edge);
        gl.TextureParameter(name, TextureParameterName.TextureWrapR, (int)edge);
        // Anisotropic filtering has no benefit without mipmaps. With a software renderer it triples the time, even where nothing is tilted.
        gl.TextureParameter(name, TextureParameterName.TextureMaxAnisotropy, MipCount > 1 && !GraphicsDevice.IsSoftware ? Math.Min(anisotropy, Quality.Current.Anisotropy) : 1f);
        gl.TextureParameter(name, TextureParameterName.TextureBaseLevel, CanSkipMips ? Math.Min(skippedMips, MipCount - 1) : 0);
    }
}
