using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>One cascade of a shadow map. It caches the shadows of static objects, so that most frames draw only moving ones.</summary>
/// <remarks>
/// The cascade covers slightly more than its part of the view, and keeps its position while the camera moves within that margin.
/// The cache is rebuilt when the cascade and its static objects have stayed the same for a frame. Until then, all objects are drawn.
/// </remarks>
public sealed class CachedShadowMap
{
    /// <summary>The margin around the required area, as a fraction of its radius.</summary>
    private const float Margin = 1f / 16;

    /// <summary>The width of a tile's empty edge in pixels: it keeps filtered samples at the edge from reading the neighbouring tile.</summary>
    public const int Border = 4;

    private static readonly PropertyId blitTexture = "_BlitTex";

    private readonly MaterialBlock source = new();
    private (Matrix4x4 Sun, int Edge, float Near, float Lowest) fittedFor;
    private (Matrix4x4 View, Matrix4x4 Projection, ShadowSplit Split) lightView;

    /// <summary>The cached shadows of static objects.</summary>
    private RenderTexture? cache;
    /// <summary>A hash of the objects in the cache and of the cascade's position.</summary>
    private ulong cacheKey;
    /// <summary>A hash of the static objects and the cascade's position at the last <see cref="Draw"/>.</summary>
    private ulong lastKey;

    /// <summary>The shadow map into which the cascade was last drawn.</summary>
    private RenderTexture? drawn;
    /// <summary>The areas in which the cascade's tile differs from the cached shadows of static objects, in pixels of the cascade.</summary>
    private readonly List<Rect> changedAreas = [];

    /// <summary>Computes the light's matrices for one part of the view, or reuses the last ones if they still fit. False if the light casts no
    /// shadows.</summary>
    /// <param name="ratios">Where the cascades end, as fractions of the shadow distance. The last one always ends at 1.</param>
    /// <param name="edge">The size of the cascade in pixels.</param>
    /// <param name="near">How far the cascade reaches beyond its part of the view towards the light, in metres.</param>
    public bool Place(CullingResults seen, int light, int part, int parts, Vector3 ratios, int edge, float near,
        out Matrix4x4 view, out Matrix4x4 projection, out ShadowSplit split)
    {
        if (!seen.ComputeShadowSplit(light, part, parts, ratios, edge, near, out view, out projection, out split)) return false;
        var (wanted, held) = (split.CullingSphere, lightView.Split.CullingSphere);
        var sun = seen.VisibleLights[light].Matrix;
        float reach = wanted.W * (1 + Margin);
        if (fittedFor != (sun, edge, near, seen.Lowest) || held.W != reach || Vector3.Distance(wanted.AsVector3(), held.AsVector3()) > reach - wanted.W)
        {
            fittedFor = (sun, edge, near, seen.Lowest);
            wanted.W = reach;
            lightView.Split = CascadeFitting.Fit(wanted, sun, edge, near, seen.ReachBehind(wanted, sun), out lightView.View, out lightView.Projection);
        }

        (view, projection, split) = lightView;
        return true;
    }

    /// <summary>Draws the cascade into its tile of the map. The caller has set the matrices from <see cref="Place"/> and the shadow bias.</summary>
    /// <param name="finer">Cascades that shaders look up first. Objects that lie completely in one of them need no shadow here.</param>
    public void Draw(RenderContext context, CullingResults seen, int light, RenderTexture map, int tile, ReadOnlySpan<ShadowSplit> finer)
    {
        if (drawn != map) Invalidate();
        drawn = map;
        var casters = context.FindCasters(seen, light, lightView.Split);
        int moving = PutMovingFirst(casters);
        bool anyRests = moving < casters.Length;
        // During the shader warm-up the map is incomplete, so it can be neither cached nor restored.
        bool isWhole = !ShaderWarmUp.IsRunning;
        ulong key = KeyOf(casters[moving..]);
        if (anyRests && key != cacheKey && key == lastKey && isWhole) UpdateCache(context, seen, casters[moving..], key);
        lastKey = key;

        Targets.Bind(map);
        RenderState.SetViewport(tile * map.Height, 0, map.Height, map.Height);
        bool isKept = anyRests && key == cacheKey;
        if (!isKept)
        {
            SetScissor(tile, new Rect(0, 0, map.Height, map.Height));
            Targets.Clear(depth: true, color: false, default);
        }

        // The shader that restores the cascade also has to be warmed up before it is needed.
        if (isKept || !isWhole) Restore(tile);

        SetScissor(tile, new Rect(Border, Border, map.Height - (2 * Border), map.Height - (2 * Border)));
        casters = RenderContext.ExcludeCovered(finer, isKept ? casters[..moving] : casters);
        if (isWhole) casters = seen.CullShadowCasters(casters, light);
        context.DrawCasters(seen, casters, RenderContext.ShadowTags);
        if (isKept && isWhole) RecordChangedAreas(casters);
        else Invalidate();
    }

    /// <summary>Makes the next <see cref="Draw"/> restore the whole tile, after other code has drawn into it. Cached shadows stay valid.</summary>
    public void Invalidate()
    {
        changedAreas.Clear();
        changedAreas.Add(new Rect(0, 0, fittedFor.Edge, fittedFor.Edge));
    }

    public void Free()
    {
        EngineObject.DestroyNow(cache);
        (cache, cacheKey) = (null, 0);
    }

    // ---- Static objects --------------------------------------------------------------------------------------

    private static int PutMovingFirst(Span<int> slots)
    {
        int moving = 0;
        for (int i = 0; i < slots.Length; i++)
        {
            if (StaticShadowCasters.IsStatic(slots[i])) continue;
            (slots[i], slots[moving]) = (slots[moving], slots[i]);
            moving++;
        }

        return moving;
    }

    private ulong KeyOf(ReadOnlySpan<int> slots) => StaticShadowCasters.HashOf(slots) + (uint)HashCode.Combine(lightView.Split, fittedFor.Edge);

    private void UpdateCache(RenderContext context, CullingResults seen, ReadOnlySpan<int> slots, ulong key)
    {
        int edge = fittedFor.Edge;
        Targets.Bind(PrepareCache(edge));
        Targets.Clear(depth: true, color: false, default);
        RenderState.SetScissor(Border, Border, edge - (2 * Border), edge - (2 * Border));
        context.DrawCasters(seen, slots, RenderContext.ShadowTags);
        cacheKey = key;
        Invalidate();
    }

    private RenderTexture PrepareCache(int edge)
    {
        if (cache && cache!.Height == edge) return cache;
        Free();
        cache = new RenderTexture(drawn!.Description with { Width = edge, Height = edge }) { Name = "Static shadows", Filter = TextureFilter.Point };
        cache.SetComparison(false);
        return cache;
    }

    // ---- Moving objects --------------------------------------------------------------------------------------

    private void Restore(int tile)
    {
        source.SetTexture(blitTexture, PrepareCache(fittedFor.Edge));
        for (int i = 0; i < changedAreas.Count; i++)
        {
            SetScissor(tile, changedAreas[i]);
            Blitter.DrawFullScreen(BuiltInMaterials.Depth, 0, source);
        }
    }

    private void SetScissor(int tile, Rect area) => RenderState.SetScissor((tile * fittedFor.Edge) + (int)area.X, (int)area.Y, (int)area.Width, (int)area.Height);

    /// <summary>Records the areas that moving objects may have touched. Neighbouring areas are merged if that adds no pixels.</summary>
    private void RecordChangedAreas(ReadOnlySpan<int> slots)
    {
        changedAreas.Clear();
        foreach (int slot in slots)
        {
            var area = AreaOf(slot);
            if (area.Width <= 0 || area.Height <= 0) continue;
            for (int i = changedAreas.Count - 1; i >= 0; i--)
            {
                var joined = Rect.FromMinMax(Vector2.Min(area.Min, changedAreas[i].Min), Vector2.Max(area.Max, changedAreas[i].Max));
                if (joined.Width * joined.Height > (area.Width * area.Height) + (changedAreas[i].Width * changedAreas[i].Height)) continue;
                area = joined;
                changedAreas.RemoveAt(i);
            }

            changedAreas.Add(area);
        }
    }

    private Rect AreaOf(int slot)
    {
        var middle = Vector3.Transform(RenderWorld.CenterOf(slot), lightView.Split.ViewProjection);
        var (place, reach) = (new Vector2(middle.X, middle.Y), new Vector2(RenderWorld.ExtentsOf(slot).Length() / lightView.Split.CullingSphere.W));
        float half = fittedFor.Edge / 2f;
        var (from, to) = (Vector2.Clamp(place - reach, -Vector2.One, Vector2.One), Vector2.Clamp(place + reach, -Vector2.One, Vector2.One));
        return from == to ? default : Rect.FromMinMax(Floor((from + Vector2.One) * half), Floor((to + Vector2.One) * half) + Vector2.One);

        static Vector2 Floor(Vector2 place) => new(MathF.Floor(place.X), MathF.Floor(place.Y));
    }
}
