using Engine.Graphics;

namespace CustomPipeline;

/// <summary>The render targets of an image that several cameras draw into.</summary>
/// <remarks>
/// While the world is drawn, the image holds linear light (HDR). Post-processing converts it to display colours, and name plates and
/// the interface are drawn over that. Images for textures always hold linear light.
/// </remarks>
internal sealed class SharedCameraTarget(CommandBuffer commands)
{
    /// <summary>The number of different names for the render targets of images. Further images use the same names again.</summary>
    public const int NamedSets = 10;

    /// <summary>The minimum size of a viewport during a camera shake, relative to the window.</summary>
    private const float MinShakenSize = 0.95f;

    private readonly RenderTargetHandle[] colors = new RenderTargetHandle[2];
    private RenderTargetHandle depth;
    private RenderTargetHandle backup;
    private TextureFormat backupFormat;
    private Rect area;
    private bool isForTexture;
    private (Material Material, int Pass)? antiAliasing;

    public RenderTargetHandle[] Colors => colors;

    public RenderTargetHandle Depth => depth;

    public RenderTextureDescription Description { get; private set; }

    /// <summary>Whether the image holds display colours, rather than linear light.</summary>
    public bool IsEncoded { get; private set; }

    public bool IsStarted => colors[0].isActive;

    /// <summary>Allocates the render targets for the camera's viewport on the screen or, if given, in a texture.</summary>
    public void Start(in ContextStatus status, RenderTexture? texture)
    {
        int set = status.cameraIndex % NamedSets;
        colors[0] = new RenderTargetHandle(KeywordIds.ColorTargets[2 * set]);
        colors[1] = new RenderTargetHandle(KeywordIds.ColorTargets[(2 * set) + 1]);
        depth = new RenderTargetHandle(KeywordIds.DepthTargets[set]);
        backup = new RenderTargetHandle(KeywordIds.BackupTargets[set]);

        area = status.pixelRect;
        isForTexture = texture;
        // The interface alone needs only display colours.
        IsEncoded = !isForTexture && !status.rendering3DScene;
        Description = status.targetDescriptor with { Format = texture.OrNull()?.Format ?? (IsEncoded ? TextureFormat.Rgba8 : status.targetDescriptor.Format) };
        colors[0].GetTemporaryRT(commands, Description, TextureFilter.Bilinear);
        AllocateDepth();
    }

    /// <summary>Returns whether the camera's viewport lies within this image. Always false if the image or the camera is for a texture.</summary>
    public bool Contains(in ContextStatus status) => !isForTexture && !status.renderToRt && area.Intersect(status.pixelRect) == status.pixelRect;

    public bool IsFilledBy(in ContextStatus status) => status.pixelRect == area;

    /// <summary>Returns whether the camera's viewport lies within the image and is smaller than it.</summary>
    public bool IsPartlyFilledBy(in ContextStatus status) => Contains(status) && status.pixelRect != area;

    /// <summary>Binds the render targets, and limits drawing to the camera's viewport.</summary>
    /// <param name="load">Whether their content is loaded. Otherwise it is undefined.</param>
    public void Bind(in ContextStatus status, LoadAction load)
    {
        commands.SetRenderTarget(colors[0].Identifier, depth.Identifier, load, StoreAction.Store, load, StoreAction.Store);
        var scale = new Vector2(Description.Width, Description.Height) / area.Size;
        var (from, to) = ((status.pixelRect.Min - area.Min) * scale, (status.pixelRect.Max - area.Min) * scale);
        var viewport = Rect.FromMinMax(new Vector2(MathF.Round(from.X), MathF.Round(from.Y)), new Vector2(MathF.Round(to.X), MathF.Round(to.Y)));
        if (viewport == new Rect(0, 0, Description.Width, Description.Height)) return;
        commands.SetViewport(viewport);
        commands.EnableScissor(viewport);
    }

    /// <summary>Redraws the whole image into a second render target, which then replaces the first.</summary>
    /// <param name="material">Null only copies the image.</param>
    /// <param name="format">The format of the second render target.</param>
    public void Redraw(Material? material, int pass, TextureFormat format)
    {
        if (backup.isActive && backupFormat != format) backup.ReleaseTemporaryRT(commands);
        (backupFormat, Description) = (Description.Format, Description with { Format = format, Samples = 1 });
        backup.GetTemporaryRT(commands, Description, TextureFilter.Bilinear);
        commands.Blit(colors[0].Identifier, backup.Identifier, material, material ? pass : 0);
        (colors[0], backup) = (backup, colors[0]);
    }

    /// <summary>Redraws the image through a material that converts it to display colours; null only copies it.</summary>
    public void ConvertToDisplayColors(Material? material, int pass)
    {
        Redraw(material, pass, TextureFormat.Rgba8);
        IsEncoded = true;
    }

    /// <summary>
    /// Schedules anti-aliasing for the finished image. If possible, it is applied during the copy to the window, which saves a further copy.
    /// </summary>
    public void ScheduleAntiAliasing(Material material, int pass) => antiAliasing = (material, pass);

    private void ApplyAntiAliasing()
    {
        if (antiAliasing is not { } last) return;
        antiAliasing = null;
        Redraw(last.Material, last.Pass, Description.Format);
    }

    /// <summary>Converts the image to display colours, or back to linear light. Images for textures stay linear.</summary>
    /// <param name="wanted">True for display colours; false for linear light, in which the world is drawn.</param>
    public void SetEncoding(bool wanted)
    {
        if (IsEncoded == wanted || isForTexture) return;
        ApplyAntiAliasing();
        if (wanted) ConvertToDisplayColors(CoreUtils.blitMat, BlitPass.Finish);
        else Redraw(CoreUtils.blitMat, BlitPass.Decode, CoreUtils.colorFormat);
        IsEncoded = wanted;
    }

    /// <summary>Copies the image to render targets for another render scale. Their depth is empty: what was drawn so far hides nothing.</summary>
    public void Rescale(float scale)
    {
        ApplyAntiAliasing();
        var old = colors[0];
        depth.ReleaseTemporaryRT(commands);
        backup.ReleaseTemporaryRT(commands);
        Description = Description with { Width = Math.Max(1, (int)(area.Width * scale)), Height = Math.Max(1, (int)(area.Height * scale)) };
        (colors[0], colors[1]) = (new RenderTargetHandle(colors[1].id), new RenderTargetHandle(old.id));
        colors[0].GetTemporaryRT(commands, Description, TextureFilter.Bilinear);
        commands.Show(old.Identifier, colors[0].Identifier, new Rect(0, 0, Description.Width, Description.Height));
        old.ReleaseTemporaryRT(commands);
        AllocateDepth();
        commands.SetRenderTarget(colors[0].Identifier, depth.Identifier);
        commands.ClearTarget(depth: true, color: false, default);
    }

    /// <summary>Copies the image to its viewport in the window or in the texture that it is for, and releases it.</summary>
    public void CopyToOutput()
    {
        SetEncoding(true);
        if (antiAliasing is { } last && area == new Rect(0, 0, Screen.Width, Screen.Height) && area.Size == new Vector2(Description.Width, Description.Height))
        {
            commands.Blit(colors[0].Identifier, RenderTarget.Camera, last.Material, last.Pass);
        }
        else
        {
            ApplyAntiAliasing();
            commands.Show(colors[0].Identifier, RenderTarget.Camera, area);
        }

        Release();
    }

    /// <summary>Copies the image to its position in a larger one, and releases this target.</summary>
    public void CopyInto(SharedCameraTarget larger)
    {
        SetEncoding(true);
        ApplyAntiAliasing();
        larger.SetEncoding(true);
        var size = new Vector2(larger.Description.Width, larger.Description.Height);
        // A camera shake makes the viewport slightly smaller. The enlarged image fills the gaps.
        if (area.Width >= larger.area.Width * MinShakenSize && area.Height >= larger.area.Height * MinShakenSize)
            commands.Show(colors[0].Identifier, larger.colors[0].Identifier, new Rect(0, 0, size.X, size.Y));
        var scale = size / larger.area.Size;
        commands.Show(colors[0].Identifier, larger.colors[0].Identifier, Rect.FromMinMax((area.Min - larger.area.Min) * scale, (area.Max - larger.area.Min) * scale));
        Release();
    }

    public void Release()
    {
        antiAliasing = null;
        colors[0].ReleaseTemporaryRT(commands);
        colors[1].ReleaseTemporaryRT(commands);
        depth.ReleaseTemporaryRT(commands);
        backup.ReleaseTemporaryRT(commands);
    }

    private void AllocateDepth() =>
        depth.GetTemporaryRT(commands, Description with { Format = TextureFormat.Depth, DepthBits = RVRenderPipeline.asset!.depthBufferBits }, TextureFilter.Point);
}

/// <summary>The pass indices of the shader that copies images.</summary>
internal static class BlitPass
{
    public const int Copy = 0;

    /// <summary>The pass that converts linear light to display colours.</summary>
    public const int Finish = 1;

    /// <summary>The pass that converts display colours back to linear light.</summary>
    public const int Decode = 2;
}
