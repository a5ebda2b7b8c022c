using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>The bound render targets, and the temporary ones by name.</summary>
internal static class Targets
{
    private static readonly Dictionary<PropertyId, RenderTexture> temporary = [];
    private static readonly uint[] names = new uint[4];
    private static uint framebuffer;
    private static bool dropColor;
    private static bool dropDepth;

    /// <summary>The target of the camera that is rendering; null for the window.</summary>
    public static RenderTexture? Output { get; set; }

    /// <summary>The size of the current target in pixels.</summary>
    public static (int Width, int Height) Size { get; private set; }

    public static void GetTemporary(PropertyId id, RenderTextureDescription description, TextureFilter filter)
    {
        ReleaseTemporary(id);
        temporary[id] = RenderTexture.GetTemporary(description, filter, id.Name);
    }

    public static void ReleaseTemporary(PropertyId id)
    {
        if (temporary.Remove(id, out var texture)) RenderTexture.ReleaseTemporary(texture);
    }

    /// <summary>Resolves a target to its texture; null for the window and for a missing texture.</summary>
    public static Texture? Find(RenderTarget target)
    {
        if (target.Texture.OrNull() is { } texture) return texture;
        if (target == RenderTarget.Camera) return Output.OrNull();
        return temporary.TryGetValue(target.Id, out var named) ? named : ShaderGlobals.GetTexture(target.Id);
    }

    /// <summary>Binds a target with its own depth buffer if it has one; null binds the window.</summary>
    public static void Bind(RenderTexture? target)
    {
        if (target)
        {
            Bind([target!], target);
            return;
        }

        RenderState.SetEncoding(false);
        Use(0, GraphicsDevice.ScreenWidth, GraphicsDevice.ScreenHeight);
    }

    public static void Bind(ReadOnlySpan<RenderTexture?> colors, RenderTexture? depth)
    {
        int count = 0;
        bool isEncoded = false;
        var (width, height) = depth.OrNull() is { } deep ? (deep.Width, deep.Height) : (0, 0);
        foreach (var color in colors)
        {
            if (!color || color!.IsDepth) continue;
            names[count++] = color.DrawnName;
            color.MarkDrawn();
            (width, height) = (color.Width, color.Height);
            isEncoded |= color.Description.IsEncoded;
        }

        RenderState.SetEncoding(isEncoded);
        uint depthName = depth.OrNull()?.DepthName ?? 0;
        if (depth is { IsDepth: true }) depth.MarkDrawn();
        Use(Framebuffers.Get(names.AsSpan(0, count), depthName), width, height);
    }

    /// <summary>Discards the content of the first colour target and the depth buffer: immediately, or when the next targets are bound.</summary>
    public static void Discard(bool colorNow, bool depthNow, bool colorLater, bool depthLater)
    {
        Invalidate(colorNow, depthNow);
        (dropColor, dropDepth) = (colorLater, depthLater);
    }

    public static void Clear(bool depth, bool color, Color background, float depthValue = 1)
    {
        var gl = GraphicsDevice.Gl;
        RenderState.AllowClearing();
        var mask = (color ? ClearBufferMask.ColorBufferBit : 0) | (depth ? ClearBufferMask.DepthBufferBit | ClearBufferMask.StencilBufferBit : 0);
        gl.ClearColor(background.R, background.G, background.B, background.A);
        gl.ClearDepth(depthValue);
        gl.Clear(mask);
    }

    private static void Use(uint name, int width, int height)
    {
        if (name != framebuffer) Invalidate(dropColor, dropDepth);
        (dropColor, dropDepth) = (false, false);
        framebuffer = name;
        Size = (width, height);
        RenderState.BindDrawFramebuffer(name);
        RenderState.SetViewport(0, 0, width, height);
        RenderState.DisableScissor();
    }

    private static void Invalidate(bool color, bool depth)
    {
        if (framebuffer == 0 || (!color && !depth)) return;
        ReadOnlySpan<FramebufferAttachment> parts = (color, depth) switch
        {
            (true, true) => [FramebufferAttachment.ColorAttachment0, FramebufferAttachment.DepthStencilAttachment],
            (true, false) => [FramebufferAttachment.ColorAttachment0],
            _ => [FramebufferAttachment.DepthStencilAttachment],
        };
        GraphicsDevice.Gl.InvalidateNamedFramebufferData(framebuffer, (uint)parts.Length, in parts[0]);
    }
}
