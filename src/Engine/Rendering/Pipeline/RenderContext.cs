using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>What a pipeline draws with. Every call takes effect at once.</summary>
public sealed class RenderContext
{
    internal static readonly PassTags ShadowTags = new("ShadowCaster");

    private readonly List<CullingResults> results = [];
    private readonly DrawList draws = new();
    private readonly StandIns standIns = new();
    private readonly ProjectorDraws projectors = new();
    private readonly ItemCollector shadowCasters = new(forShadows: true);
    private int[] casters = [];

    internal RenderContext()
    {
    }

    /// <summary>The camera whose output <see cref="RenderTarget.Camera"/> means.</summary>
    public Camera? Camera { get; private set; }

    /// <summary>How many culling results are in use; the others are there to be filled again.</summary>
    internal int ResultsUsed { get; set; }

    /// <summary>Finds what a camera sees.</summary>
    public CullingResults Cull(in CullingParameters parameters)
    {
        if (ResultsUsed == results.Count) results.Add(new CullingResults());
        var found = results[ResultsUsed++];
        found.Fill(parameters);
        return found;
    }

    /// <summary>Draws on as a camera: its matrices, its output, and whether it sees the scene in a mirror.</summary>
    public void SetCamera(Camera camera)
    {
        Camera = camera;
        FirstDraws.AreAlone = camera.DrawsFirsts;
        Targets.Output = camera.TargetTexture.OrNull();
        Drawing.InvertCulling = camera.InvertsCulling;
        Drawing.SetView(camera.ViewMatrix, camera.DrawnProjection);
    }

    public void SetViewProjection(in Matrix4x4 view, in Matrix4x4 projection) => Drawing.SetView(view, projection);

    /// <summary>Draws what was found, from the view and into the targets set last.</summary>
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

    /// <summary>Whether anything that was found has one of the passes.</summary>
    public bool HasAny(CullingResults seen, PassTags tags)
    {
        foreach (ref readonly var item in seen.Items)
            if (item.Material && tags.In(item.Material!.Shader).Length > 0) return true;
        return false;
    }

    /// <summary>Whether anything nearer than a distance has a shader with the tag "ReadsDepth".</summary>
    public bool ReadsDepth(CullingResults seen, float distance)
    {
        foreach (ref readonly var item in seen.Items)
            if (item.Distance < distance && item.Material.OrNull()?.Shader is { ReadsDepth: true }) return true;
        return false;
    }

    /// <summary>Lets the scene's projectors throw their pictures onto the solid things that were found.</summary>
    public void DrawProjectors(CullingResults seen, PassTags tags)
    {
        if (Projector.All.Count > 0) projectors.Draw(seen.Items, draws, tags);
    }

    /// <summary>Draws everything whose shadow falls into a part of the view, as the light sees it.</summary>
    /// <param name="finer">Other pictures in which shadows are looked up first: what lies in one of them is left out here.</param>
    /// <param name="tags">The passes that draw; without any, "ShadowCaster".</param>
    public void DrawShadows(CullingResults seen, int light, in ShadowSplit split, ReadOnlySpan<ShadowSplit> finer = default, PassTags? tags = null) =>
        DrawCasters(seen, LeaveOut(finer, FindCasters(seen, light, split)), tags ?? ShadowTags);

    /// <summary>The slots of everything whose shadow falls into a part of the view, until the next call.</summary>
    internal Span<int> FindCasters(CullingResults seen, int light, in ShadowSplit split)
    {
        if (casters.Length < RenderWorld.Room) casters = new int[RenderWorld.Room];
        uint layers = seen.VisibleLights[light].Light.CullingMask.Bits;
        int count = RenderWorld.Cull(new Frustum(split.ViewProjection).WithoutNear(), layers, RenderWorld.ShadowLayers, casters);
        return casters.AsSpan(0, seen.FilterCasters(casters, count));
    }

    /// <summary>The slots of everything at rest whose shadow one would miss from afar, in its simplest form, until the next call.</summary>
    internal ReadOnlySpan<int> FindLand(CullingResults seen, int light, in ShadowSplit split, DistanceFilter forms)
    {
        if (casters.Length < RenderWorld.Room) casters = new int[RenderWorld.Room];
        uint layers = seen.VisibleLights[light].Light.CullingMask.Bits;
        int count = forms.KeepSimplest(casters, RenderWorld.Cull(new Frustum(split.ViewProjection).WithoutNear(), layers, RenderWorld.ShadowLayers, casters));
        int kept = 0;
        for (int i = 0; i < count; i++)
            if (RenderWorld.ExtentsOf(casters[i]).Length() > LandShadows.LeastSize && Resting.IsAtRest(casters[i])) casters[kept++] = casters[i];
        return casters.AsSpan(0, kept);
    }

    /// <summary>Drops what lies wholly in one of the finer pictures.</summary>
    internal static Span<int> LeaveOut(ReadOnlySpan<ShadowSplit> finer, Span<int> slots)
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

        // What stands nearer to the light than the map begins still throws its shadow: flattened onto the near side.
        RenderState.SetDepthClamp(true);
        bool inverted = Drawing.InvertCulling;
        Drawing.InvertCulling = false;
        draws.Draw(shadowCasters.Items, new DrawSettings(tags, DrawOrder.Any) { LastQueue = DrawSettings.LastSolidQueue });
        Drawing.InvertCulling = inverted;
        RenderState.SetDepthClamp(false);
    }

    /// <summary>Draws the sky of a camera, or of the scene, behind everything.</summary>
    public void DrawSky(Camera camera)
    {
        var sky = camera.Sky.OrNull() ?? RenderSettings.Current.Sky.OrNull() ?? BuiltInMaterials.Sky;
        Blitter.Cover(sky, 0, null);
    }

    /// <summary>Runs a list of commands. It stays as it is.</summary>
    public void Execute(CommandBuffer commands) => CommandRunner.Run(commands);

    /// <summary>Hands everything drawn so far to the device.</summary>
    public void Submit() => GraphicsDevice.Gl.Flush();

    // ---- The components beside a camera ----------------------------------------------------------------------

    public bool HasPictureHooks(Camera camera) => CameraHooks.HasPictureHooks(camera);

    /// <summary>Lets the components beside a camera change its picture, and answers which of the two textures holds it now.</summary>
    /// <param name="spare">As large as the picture; what it holds is lost.</param>
    public RenderTexture RunPictureHooks(Camera camera, RenderTexture picture, RenderTexture spare) => CameraHooks.Picture(camera, picture, spare);

    /// <summary>Tells the components beside a camera that it has been drawn.</summary>
    public void TellDrawn(Camera camera) => CameraHooks.AfterDraw(camera);
}
