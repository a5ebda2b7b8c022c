using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>One square of a shadow map, which keeps the shadows of things at rest: frames only draw what moves.</summary>
/// <remarks>
/// It reaches a little further than the part of the view that it is for, and stays where it is while the camera moves within that.
/// When something new lies at rest, or the square has to follow the camera, one frame draws all of it, and the next one keeps it.
/// </remarks>
public sealed class KeptShadows
{
    /// <summary>How much further than needed the square reaches, as a share of its radius.</summary>
    private const float Spare = 1f / 16;

    /// <summary>Pixels at the edge that stay empty: samples that reach over it find light, not the next square.</summary>
    public const int Border = 4;

    /// <summary>What has not changed for so many frames is taken to be at rest.</summary>
    private const int FramesToRest = 20;

    private static readonly PropertyId blitTexture = "_BlitTex";

    private readonly MaterialBlock source = new();
    private (Matrix4x4 Sun, int Edge, float Near) fittedFor;
    private (Matrix4x4 View, Matrix4x4 Projection, ShadowSplit Split) eye;

    /// <summary>The things at rest alone, and a number for which ones these are.</summary>
    private RenderTexture? resting;
    private ulong restingKey;
    private ulong lastKey;

    /// <summary>The map that was drawn into, and where in the square it differs from what is kept.</summary>
    private RenderTexture? drawn;
    private Rect spoilt;

    /// <summary>Finds from where the light looks at one part of the view: from the same place as before, if that will do. False without shadows.</summary>
    public bool Place(CullingResults seen, int light, int part, int parts, Vector3 ratios, int edge, float near,
        out Matrix4x4 view, out Matrix4x4 projection, out ShadowSplit split)
    {
        if (!seen.ComputeShadowSplit(light, part, parts, ratios, edge, near, out view, out projection, out split)) return false;
        var (wanted, held) = (split.CullingSphere, eye.Split.CullingSphere);
        var sun = seen.VisibleLights[light].Matrix;
        float reach = wanted.W * (1 + Spare);
        if (fittedFor != (sun, edge, near) || held.W != reach || Vector3.Distance(wanted.AsVector3(), held.AsVector3()) > reach - wanted.W)
        {
            fittedFor = (sun, edge, near);
            eye.Split = ShadowFit.Fit(wanted with { W = reach }, sun, edge, near, out eye.View, out eye.Projection);
        }

        (view, projection, split) = eye;
        return true;
    }

    /// <summary>Draws the square, with the view and the bias set that belong to it.</summary>
    /// <param name="finer">Other pictures in which shadows are looked up first: what lies in one of them need not be drawn here.</param>
    public void Draw(RenderContext context, CullingResults seen, int light, RenderTexture map, int square, ReadOnlySpan<ShadowSplit> finer)
    {
        if (drawn != map) Spoil();
        drawn = map;
        var casters = context.FindCasters(seen, light, eye.Split);
        int moving = PutMovingFirst(casters);
        bool anyRests = moving < casters.Length;
        // While programs meet the device, not all is drawn: neither what would be kept, nor what is restored.
        bool isWhole = !FirstDraws.AreAlone;
        ulong key = KeyOf(casters[moving..]);
        if (anyRests && key != restingKey && key == lastKey && isWhole) Keep(context, seen, casters[moving..], key);
        lastKey = key;

        Targets.Bind(map);
        RenderState.SetViewport(square * map.Height, 0, map.Height, map.Height);
        bool isKept = anyRests && key == restingKey;
        if (!isKept)
        {
            SetScissor(square, new Rect(0, 0, map.Height, map.Height));
            Targets.Clear(depth: true, color: false, default);
        }

        // What restores the square has to meet the device, too, before it is needed.
        if (isKept || !isWhole) Restore(square);

        SetScissor(square, new Rect(Border, Border, map.Height - (2 * Border), map.Height - (2 * Border)));
        casters = RenderContext.LeaveOut(finer, isKept ? casters[..moving] : casters);
        context.DrawCasters(seen, casters, RenderContext.ShadowTags);
        if (isKept && isWhole) spoilt = AreaOf(casters);
        else Spoil();
    }

    /// <summary>Somebody else has drawn into the square.</summary>
    public void Spoil() => spoilt = new Rect(0, 0, fittedFor.Edge, fittedFor.Edge);

    public void Free()
    {
        EngineObject.DestroyNow(resting);
        (resting, restingKey) = (null, 0);
    }

    // ---- What rests ------------------------------------------------------------------------------------------

    private static int PutMovingFirst(Span<int> slots)
    {
        int moving = 0;
        for (int i = 0; i < slots.Length; i++)
        {
            if (IsAtRest(slots[i])) continue;
            (slots[i], slots[moving]) = (slots[moving], slots[i]);
            moving++;
        }

        return moving;
    }

    private static bool IsAtRest(int slot)
    {
        if (RenderWorld.StillAt(slot) is { } draws) return HoldsStill(draws.Materials[0]);
        if (RenderWorld.RefreshCount - RenderWorld.LastChangeOf(slot) < FramesToRest || RenderWorld.RendererAt(slot) is not { OwnVertices: null } renderer) return false;
        var materials = renderer.MaterialSlots;
        for (int i = 0; i < materials.Length; i++)
            if (renderer.BlockOf(i) is not null || !HoldsStill(materials[i])) return false;
        return true;
    }

    private static bool HoldsStill(Material? material)
    {
        if (!material) return true;
        foreach (int pass in RenderContext.ShadowTags.In(material!.Shader))
            if (!material.Shader.Passes[pass].IsSteady) return false;
        return true;
    }

    /// <summary>Another number whenever other things rest here, or look different. Their order does not matter.</summary>
    private ulong KeyOf(ReadOnlySpan<int> slots)
    {
        ulong key = 1 + (uint)HashCode.Combine(eye.Split, fittedFor.Edge);
        foreach (int slot in slots)
        {
            int look = HashCode.Combine(slot, RenderWorld.LastChangeOf(slot));
            foreach (var material in MaterialsAt(slot))
                if (material) look = HashCode.Combine(look, material!.InstanceId, material.Version, material.Values.Version);
            key += (uint)look;
        }

        return key;
    }

    private static ReadOnlySpan<Material?> MaterialsAt(int slot) =>
        RenderWorld.StillAt(slot) is { } draws ? draws.Materials : RenderWorld.RendererAt(slot)!.MaterialSlots;

    private void Keep(RenderContext context, CullingResults seen, ReadOnlySpan<int> slots, ulong key)
    {
        int edge = fittedFor.Edge;
        Targets.Bind(PrepareResting(edge));
        Targets.Clear(depth: true, color: false, default);
        RenderState.SetScissor(Border, Border, edge - (2 * Border), edge - (2 * Border));
        context.DrawCasters(seen, slots, RenderContext.ShadowTags);
        restingKey = key;
        Spoil();
    }

    private RenderTexture PrepareResting(int edge)
    {
        if (resting && resting!.Height == edge) return resting;
        Free();
        resting = new RenderTexture(drawn!.Description with { Width = edge, Height = edge }) { Name = "Shadows at rest", Filter = TextureFilter.Point };
        resting.SetComparison(false);
        return resting;
    }

    // ---- What moves ------------------------------------------------------------------------------------------

    private void Restore(int square)
    {
        if (spoilt.Width <= 0 || spoilt.Height <= 0) return;
        SetScissor(square, spoilt);
        source.SetTexture(blitTexture, PrepareResting(fittedFor.Edge));
        Blitter.Cover(BuiltInMaterials.Depth, 0, source);
    }

    private void SetScissor(int square, Rect area) => RenderState.SetScissor((square * fittedFor.Edge) + (int)area.X, (int)area.Y, (int)area.Width, (int)area.Height);

    /// <summary>The pixels that things may have touched, however they turn.</summary>
    private Rect AreaOf(ReadOnlySpan<int> slots)
    {
        if (slots.IsEmpty) return default;
        var (least, most) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (int slot in slots)
        {
            var middle = Vector3.Transform(RenderWorld.CenterOf(slot), eye.Split.ViewProjection);
            var reach = new Vector2(RenderWorld.ExtentsOf(slot).Length() / eye.Split.CullingSphere.W);
            var place = new Vector2(middle.X, middle.Y);
            (least, most) = (Vector2.Min(least, place - reach), Vector2.Max(most, place + reach));
        }

        float half = fittedFor.Edge / 2f;
        var (from, to) = (Vector2.Clamp(least, -Vector2.One, Vector2.One), Vector2.Clamp(most, -Vector2.One, Vector2.One));
        return Rect.FromMinMax(Floor((from + Vector2.One) * half), Floor((to + Vector2.One) * half) + Vector2.One);

        static Vector2 Floor(Vector2 place) => new(MathF.Floor(place.X), MathF.Floor(place.Y));
    }
}
