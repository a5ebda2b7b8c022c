using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>The objects and lights that are visible to a camera. Valid until the pipeline has rendered the frame.</summary>
public sealed class CullingResults
{
    private readonly DrawItemCollector collector = new();
    private readonly ObjectLights objectLights = new();
    private readonly List<VisibleLight> lights = [];
    private readonly LodFilter filter = new();
    private readonly OcclusionCulling hiding = new();
    private int[] visible = [];
    private int visibleCount;
    private int[] lightNumbers = [];
    private bool lightsWritten;
    private float? lowest;

    internal CullingResults()
    {
    }

    public CullingParameters Parameters { get; private set; }

    /// <summary>The lights that affect the view, up to <see cref="CullingParameters.MaxLights"/>: directional ones from the strongest to the
    /// weakest, then the others from near to far.</summary>
    public IReadOnlyList<VisibleLight> VisibleLights => lights;

    /// <summary>The index of the sun in the visible lights; -1 without one.</summary>
    public int Sun { get; private set; }

    /// <summary>Whether any visible light besides the sun is a spot or directional light, which doesn't shine equally in all directions.</summary>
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
    /// The index of each visible light in the shaders' light arrays, or -1 when it isn't in them. The pipeline sets it before its first draw
    /// call with lights; later changes have no effect.
    /// </summary>
    public Span<int> LightNumbers => lightNumbers.AsSpan(0, lights.Count);

    /// <summary>
    /// Maximum number of lights per object, besides the sun: 0 to 4. Directional lights are preferred, then those nearest relative to their range.
    /// </summary>
    public int LampsPerObject { get; set; }

    /// <summary>Whether anything visible writes depth, as models do. The interface doesn't.</summary>
    public bool NeedsDepth
    {
        get
        {
            foreach (ref readonly var item in Items)
                if (item.Material.OrNull() is { } material && material.Shader.Passes is [var first, ..] && first.State.DepthWrite.In(material) != 0) return true;
            return false;
        }
    }

    /// <summary>
    /// The lowest world height of all objects in the camera's layers, even of those out of view. Rounded down to a multiple of 8, so that it
    /// rarely changes.
    /// </summary>
    internal float Lowest => lowest ??= MathF.Floor(RenderWorld.FindLowest(Parameters.Layers.Bits) / 8) * 8;

    internal ReadOnlySpan<DrawItem> Items => collector.Items;

    /// <summary>The height in the image, from 0 (bottom) to 1, above which the sky may be visible. Below, the landscape hides it.</summary>
    public float Skyline => hiding.Skyline;

    /// <summary>Computes the matrices of one shadow cascade. False if the light isn't directional or casts no shadows.</summary>
    /// <param name="light">The index of the light in the visible lights.</param>
    /// <param name="ratios">Where the cascades end, as fractions of the shadow distance. The last one always ends at 1.</param>
    /// <param name="nearOffset">How far towards the light the cascade extends beyond its part of the view.</param>
    /// <param name="resolution">The cascade's size in pixels. It moves by whole pixels, so that shadow edges don't shimmer.</param>
    public bool ComputeShadowSplit(int light, int index, int count, Vector3 ratios, int resolution, float nearOffset,
        out Matrix4x4 view, out Matrix4x4 projection, out ShadowSplit split)
    {
        (view, projection, split) = (Matrix4x4.Identity, Matrix4x4.Identity, default);
        if (light < 0 || light >= lights.Count || lights[light] is not { Kind: LightKind.Directional } sun || sun.Light.Shadows == LightShadows.None) return false;
        if (Parameters.ShadowDistance <= 0) return false;
        var sphere = CascadeFitting.Enclose(Parameters, index, count, ratios);
        split = CascadeFitting.Fit(sphere, sun.Matrix, resolution, nearOffset, ReachBehind(sphere, sun.Matrix), out view, out projection);
        return true;
    }

    /// <summary>Returns how far from its centre an object can cast a shadow: to the lowest ground, at most its radius + the shadow distance.</summary>
    /// <param name="sphere">The bounding sphere of the object: centre and radius.</param>
    /// <param name="sun">The world matrix of the light.</param>
    public float ReachBehind(Vector4 sphere, in Matrix4x4 sun)
    {
        float down = sun.M32 / new Vector3(sun.M31, sun.M32, sun.M33).Length();
        float farthest = sphere.W + MathF.Max(Parameters.ShadowDistance, Parameters.DistantShadowDistance);
        return down > -0.01f ? farthest : MathF.Min(farthest, (Lowest - sphere.Y - sphere.W) / down);
    }

    /// <summary>Removes the shadow casters whose shadows are outside the view, and returns the remaining part of the list.</summary>
    /// <param name="casters">The slots of the objects in the <see cref="RenderWorld"/>.</param>
    /// <param name="light">The index of the light in the visible lights.</param>
    internal Span<int> CullShadowCasters(Span<int> casters, int light)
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

    /// <summary>Returns the region of the image that can show flat objects at a world height, such as water. In fractions of the image from the
    /// lower left; empty if no such object is visible.</summary>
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
        // An empty part would result in an invalid frustum.
        var (part, size) = (parameters.Part.Center, Vector2.Max(parameters.Part.Size, new Vector2(1e-4f)));
        var toPart = Matrix4x4.CreateTranslation(1 - (2 * part.X), 1 - (2 * part.Y), 0) * Matrix4x4.CreateScale(1 / size.X, 1 / size.Y, 1);
        var view = new Frustum(parameters.View * parameters.Projection * toPart);
        LightFinder.Find(parameters, view, lights);
        FindSun();
        if (lightNumbers.Length < lights.Count) lightNumbers = new int[Math.Max(32, lights.Count)];
        for (int i = 0; i < lights.Count; i++) lightNumbers[i] = i;
        lightsWritten = false;
        LampsPerObject = ObjectLights.MaxLights;

        if (visible.Length < RenderWorld.Capacity) visible = new int[RenderWorld.Capacity];
        visibleCount = RenderWorld.Cull(view, parameters.Layers.Bits, RenderWorld.DrawnLayers, visible);
        visibleCount = filter.Apply(parameters, visible, visibleCount);
        visibleCount = hiding.Apply(parameters, view, visible, visibleCount);
        lowest = null;
        parameters.Camera.Remember(visible.AsSpan(0, visibleCount));
        Visibility.RecordView(view, parameters.Layers);
        RenderWorld.BuildFor(parameters.Camera, view, parameters.Layers);
        collector.Collect(visible.AsSpan(0, visibleCount), parameters);
    }

    private void FindSun()
    {
        var sun = Light.FindSun(Parameters.Layers);
        for (Sun = lights.Count - 1; Sun >= 0 && lights[Sun].Light != sun; Sun--) { }
    }

    /// <summary>
    /// Removes shadow casters that the camera itself doesn't draw because of their distance or level of detail, and single-frame draws for other
    /// cameras. Casters out of view stay. Returns the new count.
    /// </summary>
    internal int FilterCasters(int[] casters, int count) => filter.ApplyToCasters(Parameters, casters, count);

    /// <summary>Writes to the <see cref="RenderWorld"/> which lights each visible object receives. Runs only once after each <see cref="Fill"/>.</summary>
    internal void WriteLights()
    {
        if (lightsWritten) return;
        lightsWritten = true;
        objectLights.Write(visible, visibleCount, lights, LightNumbers, LampsPerObject);
    }
}
