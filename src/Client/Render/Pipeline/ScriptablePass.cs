using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>The base class of the render passes. A pass runs for one camera at a time, and returns early when there is nothing to do.</summary>
public abstract class ScriptablePass
{
    protected ScriptableRender renderer = null!;
    protected CommandBuffer cmd = null!;

    /// <summary>The name of the pass in the profiler.</summary>
    public string name = "";

    protected string profilingName = "";

    public void Init(ScriptableRender owner)
    {
        renderer = owner;
        profilingName = name;
        cmd = CommandBufferPool.Get(profilingName);
    }

    public void SetupAndExcute(RenderContext context, ref ContextStatus status)
    {
        using var region = Profiler.Region(profilingName);
        Excute(context, ref status);
        Commit();
    }

    /// <summary>Releases the resources that the pass has used in this frame.</summary>
    public void EndFrameRendering()
    {
        FrameCleanup();
        Commit();
    }

    public abstract void Excute(RenderContext context, ref ContextStatus status);

    public virtual void FrameCleanup()
    {
    }

    public virtual void Dispose()
    {
    }

    internal void Finish()
    {
        Dispose();
        CommandBufferPool.Release(cmd);
    }

    // ---- Helpers for passes ----------------------------------------------------------------------------------

    protected void Commit() => renderer.CommitCommandBuffer(cmd, isClear: true);

    protected void SetRenderTarget(RenderTarget target, LoadAction load, StoreAction store, bool clearDepth, bool clearColor)
    {
        cmd.SetRenderTarget(target, load, store);
        if (clearDepth || clearColor) cmd.ClearTarget(clearDepth, clearColor, Color.Clear);
        Commit();
    }

    protected void Blit(RenderTarget source, RenderTarget destination, Material? material, int pass)
    {
        cmd.Blit(source, destination, material, pass);
        Commit();
    }

    /// <summary>
    /// Returns the size and format of a render target for shading, such as ambient occlusion: one channel with the remaining light.
    /// </summary>
    /// <param name="halvings">How often the image's width and height are halved: less detail is enough for soft shading.</param>
    protected RenderTextureDescription DescribeShade(int halvings)
    {
        var whole = renderer.ImageDescription;
        return whole with { Width = Math.Max(1, whole.Width >> halvings), Height = Math.Max(1, whole.Height >> halvings), Format = TextureFormat.R8, Samples = 1 };
    }

    /// <summary>
    /// Starts to draw distant objects, in undimmed light even while the hero is in a dark lighting area. If the viewport fills the image, only the
    /// part above the skyline is drawn.
    /// </summary>
    /// <returns>False when the terrain hides all distant objects. Otherwise <see cref="EndBeyond"/> must follow.</returns>
    protected bool BeginBeyond(in ContextStatus status)
    {
        float begin = status.cullingResults.Skyline;
        if (begin >= 1) return false;
        DistantSceneLighting.Begin();
        var whole = renderer.ImageDescription;
        if (begin <= 0 || !renderer.FillsImage(status)) return true;
        int bottom = (int)(begin * whole.Height);
        cmd.EnableScissor(new Rect(0, bottom, whole.Width, whole.Height - bottom));
        Commit();
        return true;
    }

    protected void EndBeyond(in ContextStatus status)
    {
        DistantSceneLighting.End();
        if (renderer.FillsImage(status)) cmd.DisableScissor();
        Commit();
    }

    /// <summary>Returns the settings to draw the opaque or the transparent objects on some layers.</summary>
    /// <param name="layers">A bit mask.</param>
    protected static DrawSettings CreateDrawingSetting(PassTags tags, DrawOrder order, uint layers, bool transparent = false, bool withLights = true)
    {
        if (tags.Tags.Count == 0) throw new ArgumentOutOfRangeException(nameof(tags), "Draw settings need at least one pass tag.");
        return new DrawSettings(tags, order)
        {
            FirstQueue = transparent ? DrawSettings.LastSolidQueue + 1 : 0,
            LastQueue = transparent ? CoreUtils.transparentRenderQueue.Last : DrawSettings.LastSolidQueue,
            Layers = new LayerMask(layers),
            WithLights = withLights,
        };
    }
}
