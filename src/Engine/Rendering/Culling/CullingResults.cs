using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>What a camera sees of the scene. Holds until the end of the frame.</summary>
public sealed class CullingResults
{
    private readonly ItemCollector collector = new();
    private readonly ObjectLights objectLights = new();
    private readonly List<VisibleLight> lights = [];
    private readonly DistanceFilter filter = new();
    private readonly HidingFilter hiding = new();
    private int[] visible = [];
    private int visibleCount;
    private int[] lightNumbers = [];
    private bool lightsWritten;
    private float? lowest;

    internal CullingResults()
    {
    }

    public CullingParameters Parameters { get; private set; }

    /// <summary>The lights that reach into the view: the suns by strength, then the lamps by distance.</summary>
    public IReadOnlyList<VisibleLight> VisibleLights => lights;

    /// <summary>Which of the lights counts as the sun; -1 without one.</summary>
    public int Sun { get; private set; }

    /// <summary>Whether one of the others does not shine the same way to all sides.</summary>
    public bool HasAimedLamps
    {
        get
        {
            for (int i = 0; i < lights.Count; i++)
                if (i != Sun && lights[i].Kind != LightKind.Point) return true;
            return false;
        }
    }

    /// <summary>
    /// For each visible light the number under which its values stand in the shaders' lists, or -1 for one that is not in them.
    /// Objects learn the numbers of the lamps near them; change them before the first draw that needs lights.
    /// </summary>
    public Span<int> LightNumbers => lightNumbers.AsSpan(0, lights.Count);

    /// <summary>How many lamps light an object: the strongest, up to four.</summary>
    public int LampsPerObject { get; set; }

    /// <summary>Whether any of it hides what stands behind it, as models do. The interface doesn't.</summary>
    public bool NeedsDepth
    {
        get
        {
            foreach (ref readonly var item in Items)
                if (item.Material.OrNull() is { } material && material.Shader.Passes is [var first, ..] && first.State.DepthWrite.In(material) != 0) return true;
            return false;
        }
    }

    /// <summary>Nothing that the camera may see lies below. In steps, so that it seldom changes.</summary>
    internal float Lowest => lowest ??= MathF.Floor(RenderWorld.FindLowest(Parameters.Layers.Bits) / 8) * 8;

    internal ReadOnlySpan<DrawItem> Items => collector.Items;

    /// <summary>Above which share of the picture's height the sky may show: the land hides it below.</summary>
    public float Skyline => hiding.Skyline;

    /// <summary>Works out how a directional light looks at one part of the view. False when the light is none or throws no shadows.</summary>
    /// <param name="ratios">Where the parts end, as shares of the shadow distance; the last one reaches all the way.</param>
    /// <param name="resolution">The pixels along the edge of the part's map: it moves by whole ones, so that shadows don't crawl.</param>
    public bool ComputeShadowSplit(int light, int index, int count, Vector3 ratios, int resolution, float nearOffset,
        out Matrix4x4 view, out Matrix4x4 projection, out ShadowSplit split)
    {
        (view, projection, split) = (Matrix4x4.Identity, Matrix4x4.Identity, default);
        if (light < 0 || light >= lights.Count || lights[light] is not { Kind: LightKind.Directional } sun || sun.Light.Shadows == LightShadows.None) return false;
        if (Parameters.ShadowDistance <= 0) return false;
        var sphere = ShadowFit.Enclose(Parameters, index, count, ratios);
        split = ShadowFit.Fit(sphere, sun.Matrix, resolution, nearOffset, ReachBehind(sphere, sun.Matrix), out view, out projection);
        return true;
    }

    /// <summary>How far behind its middle a piece of the world may still throw a shadow: down to the lowest ground, or until none are seen.</summary>
    public float ReachBehind(Vector4 sphere, in Matrix4x4 sun)
    {
        float down = sun.M32 / new Vector3(sun.M31, sun.M32, sun.M33).Length();
        float farthest = sphere.W + MathF.Max(Parameters.ShadowDistance, Parameters.LandShadowDistance);
        return down > -0.01f ? farthest : MathF.Min(farthest, (Lowest - sphere.Y - sphere.W) / down);
    }

    /// <summary>Leaves out casters whose shadows fall beside the picture.</summary>
    internal Span<int> KeepSeenShadows(Span<int> casters, int light)
    {
        var sun = lights[light].Matrix;
        var view = new Frustum(Parameters.View * Parameters.Projection);
        int kept = 0;
        foreach (int slot in casters)
        {
            var sphere = new Vector4(RenderWorld.CenterOf(slot), RenderWorld.ExtentsOf(slot).Length());
            if (view.Touches(RenderWorld.CenterOf(slot), sphere.W, lights[light].Forward * ReachBehind(sphere, sun))) casters[kept++] = slot;
        }

        return casters[..kept];
    }

    /// <summary>The part of the picture, from 0 to 1, in which something flat may be seen that lies at a height, such as still water. Empty without any.</summary>
    public Rect FindLevel(LayerMask layers, float height)
    {
        const float flat = 0.1f;
        var part = default(Rect);
        for (int i = 0; i < visibleCount; i++)
        {
            int slot = visible[i];
            if ((RenderWorld.DrawnLayers[slot] & layers.Bits) == 0 || RenderWorld.ExtentsOf(slot).Y >= flat || MathF.Abs(RenderWorld.CenterOf(slot).Y - height) >= flat) continue;
            var found = hiding.FindLevel(slot);
            if (found.Width > 0) part = part.Width > 0 ? Rect.FromMinMax(Vector2.Min(part.Min, found.Min), Vector2.Max(part.Max, found.Max)) : found;
        }

        return part;
    }

    internal void Fill(in CullingParameters parameters)
    {
        Parameters = parameters;
        // An empty part would have no frustum.
        var (part, size) = (parameters.Part.Center, Vector2.Max(parameters.Part.Size, new Vector2(1e-4f)));
        var toPart = Matrix4x4.CreateTranslation(1 - (2 * part.X), 1 - (2 * part.Y), 0) * Matrix4x4.CreateScale(1 / size.X, 1 / size.Y, 1);
        var view = new Frustum(parameters.View * parameters.Projection * toPart);
        LightFinder.Find(parameters, view, lights);
        FindSun();
        if (lightNumbers.Length < lights.Count) lightNumbers = new int[Math.Max(32, lights.Count)];
        for (int i = 0; i < lights.Count; i++) lightNumbers[i] = i;
        lightsWritten = false;
        LampsPerObject = ObjectLights.MostLamps;

        if (visible.Length < RenderWorld.Room) visible = new int[RenderWorld.Room];
        visibleCount = RenderWorld.Cull(view, parameters.Layers.Bits, RenderWorld.DrawnLayers, visible);
        visibleCount = filter.Apply(parameters, visible, visibleCount);
        visibleCount = hiding.Apply(parameters, view, visible, visibleCount);
        lowest = null;
        parameters.Camera.Remember(visible.AsSpan(0, visibleCount));
        Visibility.Note(view, parameters.Layers);
        RenderWorld.BuildFor(parameters.Camera, view, parameters.Layers);
        collector.Collect(visible.AsSpan(0, visibleCount), parameters);
    }

    private void FindSun()
    {
        var sun = Light.FindSun(Parameters.Layers);
        for (Sun = lights.Count - 1; Sun >= 0 && lights[Sun].Light != sun; Sun--) { }
    }

    /// <summary>Leaves out what this camera doesn't show for its distance, also where it would throw a shadow.</summary>
    internal int FilterCasters(int[] casters, int count) => filter.Drop(casters, count);

    /// <summary>Tells the objects their lamps, once.</summary>
    internal void WriteLights()
    {
        if (lightsWritten) return;
        lightsWritten = true;
        objectLights.Write(visible, visibleCount, lights, LightNumbers, LampsPerObject);
    }
}
