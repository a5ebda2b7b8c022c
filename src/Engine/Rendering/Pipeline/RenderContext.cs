using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>The functions with which a render pipeline culls and draws. Every call takes effect immediately.</summary>
public sealed class RenderContext
{
    internal static readonly PassTags ShadowTags = new("ShadowCaster");

    private readonly List<CullingResults> results = [];
    private readonly DrawList draws = new();
    private readonly ReplacementShaders standIns = new();
    private readonly ProjectorDraws projectors = new();
    private readonly DrawItemCollector shadowCasters = new(forShadows: true);
    private int[] casters = [];

    internal RenderContext()
    {
    }

    /// <summary>The current camera, to whose output <see cref="RenderTarget.Camera"/> refers.</summary>
    public Camera? Camera { get; private set; }

    /// <summary>The number of culling results in use. The next call of <see cref="Cull"/> takes the one with this index.</summary>
    internal int ResultsUsed { get; set; }

    /// <summary>Finds the objects and lights that are visible to a camera.</summary>
    public CullingResults Cull(in CullingParameters parameters)
    {
        if (ResultsUsed == results.Count) results.Add(new CullingResults());
        var found = results[ResultsUsed++];
        found.Fill(parameters);
        return found;
    }

    /// <summary>Sets the camera for the next draw calls: its matrices, its output, and whether front and back faces are swapped.</summary>
    public void SetCamera(Camera camera)
    {
        Camera = camera;
        ShaderWarmUp.IsRunning = camera.DrawsOncePerProgram;
        Targets.Output = camera.TargetTexture.OrNull();
        Drawing.InvertCulling = camera.InvertsCulling;
        Drawing.SetView(camera.ViewMatrix, camera.DrawnProjection);
    }

    public void SetViewProjection(in Matrix4x4 view, in Matrix4x4 projection) => Drawing.SetView(view, projection);

    /// <summary>Draws the visible objects with the current view and targets; with the current camera's replacement shader, if it has one.</summary>
    public void DrawRenderers(CullingResults seen, in DrawSettings settings)
    {
        if (settings.WithLights) seen.WriteLights();
        if (Camera.OrNull()?.ReplacementShader.OrNull() is { } replacement)
        {
            draws.Draw(standIns.Replace(seen.Items, replacement), settings with { Tags = PassTags.Any });
            return;
        }

        draws.Draw(seen.Items, settings);
    }

    /// <summary>Whether any visible object has a shader pass with one of the given tags.</summary>
    public bool HasAny(CullingResults seen, PassTags tags)
    {
        foreach (ref readonly var item in seen.Items)
            if (item.Material && tags.In(item.Material!.Shader).Length > 0) return true;
        return false;
    }

    /// <summary>Whether any visible object up to a distance from the camera, in metres, has a shader with the tag "ReadsDepth".</summary>
    public bool ReadsDepth(CullingResults seen, float distance)
    {
        foreach (ref readonly var item in seen.Items)
            if (item.Distance < distance && item.Material.OrNull()?.Shader is { ReadsDepth: true }) return true;
        return false;
    }

    /// <summary>Draws the visible opaque objects in each projector's frustum again, with the projector's material.</summary>
    /// <param name="tags">The passes of that material to draw.</param>
    public void DrawProjectors(CullingResults seen, PassTags tags)
    {
        if (Projector.All.Count > 0) projectors.Draw(seen.Items, draws, tags);
    }

    /// <summary>Draws the shadow casters of a cascade. The caller has to set the view and the target before.</summary>
    /// <param name="light">The index in <see cref="CullingResults.VisibleLights"/>.</param>
    /// <param name="finer">Cascades that shaders look up first. Objects that lie completely in one of them are left out here.</param>
    /// <param name="tags">The passes to draw; null for "ShadowCaster".</param>
    public void DrawShadows(CullingResults seen, int light, in ShadowSplit split, ReadOnlySpan<ShadowSplit> finer = default, PassTags? tags = null) =>
        DrawCasters(seen, ExcludeCovered(finer, FindCasters(seen, light, split)), tags ?? ShadowTags);

    /// <summary>Returns the slots of a cascade's shadow casters in the <see cref="RenderWorld"/>. Valid until the next search for casters.</summary>
    internal Span<int> FindCasters(CullingResults seen, int light, in ShadowSplit split)
    {
        if (casters.Length < RenderWorld.Capacity) casters = new int[RenderWorld.Capacity];
        uint layers = seen.VisibleLights[light].Light.CullingMask.Bits;
        int count = RenderWorld.Cull(new Frustum(split.ViewProjection).WithoutNear(), layers, RenderWorld.ShadowLayers, casters);
        return casters.AsSpan(0, seen.FilterCasters(casters, count));
    }

    /// <summary>
    /// Returns the slots of the large static objects in a cascade, each in its lowest level of detail. Valid until the next search for casters.
    /// </summary>
    /// <param name="lodFilter">Must not be the filter of a camera: its state is overwritten.</param>
    internal ReadOnlySpan<int> FindDistantCasters(CullingResults seen, int light, in ShadowSplit split, LodFilter lodFilter)
    {
        if (casters.Length < RenderWorld.Capacity) casters = new int[RenderWorld.Capacity];
        uint layers = seen.VisibleLights[light].Light.CullingMask.Bits;
        int count = lodFilter.KeepLowestDetail(casters, RenderWorld.Cull(new Frustum(split.ViewProjection).WithoutNear(), layers, RenderWorld.ShadowLayers, casters));
        int kept = 0;
        for (int i = 0; i < count; i++)
            if (RenderWorld.ExtentsOf(casters[i]).Length() > DistantShadows.MinSize && StaticShadowCasters.IsStatic(casters[i])) casters[kept++] = casters[i];
        return casters.AsSpan(0, kept);
    }

    /// <summary>Removes objects that lie completely in one of the finer cascades, and returns the others.</summary>
    internal static Span<int> ExcludeCovered(ReadOnlySpan<ShadowSplit> finer, Span<int> slots)
    {
        int kept = 0;
        for (int i = 0; i < slots.Length; i++)
        {
            bool isHeld = false;
            foreach (ref readonly var split in finer) isHeld |= split.Holds(RenderWorld.CenterOf(slots[i]), RenderWorld.ExtentsOf(slots[i]));
            if (!isHeld) slots[kept++] = slots[i];
        }

        return slots[..kept];
    }

    internal void DrawCasters(CullingResults seen, ReadOnlySpan<int> slots, PassTags tags)
    {
        if (slots.IsEmpty) return;
        shadowCasters.Collect(slots, seen.Parameters);

        // Objects between the light and the near plane still cast shadows: their depth is clamped to the near plane.
        RenderState.SetDepthClamp(true);
        bool inverted = Drawing.InvertCulling;
        Drawing.InvertCulling = false;
        draws.Draw(shadowCasters.Items, new DrawSettings(tags, DrawOrder.Any) { LastQueue = DrawSettings.LastSolidQueue });
        Drawing.InvertCulling = inverted;
        RenderState.SetDepthClamp(false);
    }

    /// <summary>Draws the camera's sky behind everything; without one, that of the scene, or else the built-in one.</summary>
    public void DrawSky(Camera camera)
    {
        var sky = camera.Sky.OrNull() ?? RenderSettings.Current.Sky.OrNull() ?? BuiltInMaterials.Sky;
        Blitter.DrawFullScreen(sky, 0, null);
    }

    /// <summary>Executes a list of commands, which can be reused.</summary>
    public void Execute(CommandBuffer commands) => CommandRunner.Run(commands);

    /// <summary>Flushes the draw calls so far, so that the GPU starts on them without waiting for more.</summary>
    public void Submit() => GraphicsDevice.Gl.Flush();

    // ---- Callbacks on the camera's object --------------------------------------------------------------------

    public bool HasImageEffects(Camera camera) => CameraHooks.HasImageEffects(camera);

    /// <summary>Applies the image effects of a camera, and returns which of the two textures contains the result.</summary>
    /// <param name="spare">A texture of the same size. Its content is overwritten.</param>
    public RenderTexture RunImageEffects(Camera camera, RenderTexture image, RenderTexture spare) => CameraHooks.ApplyImageEffects(camera, image, spare);

    /// <summary>Calls <see cref="ICameraHooks.OnAfterDraw"/> on the camera's object.</summary>
    public void RaiseAfterDraw(Camera camera) => CameraHooks.AfterDraw(camera);
}
