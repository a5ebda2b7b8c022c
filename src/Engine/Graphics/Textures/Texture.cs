using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A picture that shaders read.</summary>
[Exposed]
public abstract class Texture : EngineObject
{
    private TextureFilter filter = TextureFilter.Bilinear;
    private TextureWrap wrap = TextureWrap.Repeat;
    private int anisotropy = 1;
    private bool samplingChanged = true;

    /// <summary>Grows with each choice of a quality level.</summary>
    private static int qualityVersion = 1;
    private static int leftOut = Quality.Current.TextureLimit;
    private int sampledFor;

    static Texture() => Quality.Changed += static applySlowChanges =>
    {
        if (applySlowChanges) leftOut = Quality.Current.TextureLimit;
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

    /// <summary>The most samples along a slanted view: 1 for none extra, up to 16.</summary>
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

    /// <summary>The texture as OpenGL knows it, made and brought up to date if need be; 0 when there is nothing to read.</summary>
    internal uint Ready()
    {
        if (IsDestroyed) return 0;
        Prepare();
        if (Handle is not { } handle) return 0;
        if (samplingChanged || sampledFor != qualityVersion) ApplySampling(handle.Name);
        return handle.Name;
    }

    /// <summary>Whether lower quality levels may leave its largest sizes out.</summary>
    private protected virtual bool HasSpareSizes => false;

    /// <summary>Creates the texture on the device, or uploads what has changed.</summary>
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
        // Without smaller versions it gains nothing. A software renderer takes three times as long with any, even where nothing is slanted.
        gl.TextureParameter(name, TextureParameterName.TextureMaxAnisotropy, MipCount > 1 && !GraphicsDevice.IsSoftware ? Math.Min(anisotropy, Quality.Current.Anisotropy) : 1f);
        gl.TextureParameter(name, TextureParameterName.TextureBaseLevel, HasSpareSizes ? Math.Min(leftOut, MipCount - 1) : 0);
    }
}
