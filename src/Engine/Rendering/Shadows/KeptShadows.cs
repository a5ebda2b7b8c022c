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

    private static readonly PropertyId blitTexture = "_BlitTex";

    private readonly MaterialBlock source = new();
    private (Matrix4x4 Sun, int Edge, float Near, float Lowest) fittedFor;
    private (Matrix4x4 View, Matrix4x4 Projection, ShadowSplit Split) eye;

    /// <summary>The things at rest alone, and a number for which ones these are.</summary>
    private RenderTexture? resting;
    private ulong restingKey;
    private ulong lastKey;

    /// <summary>The map that was drawn into, and where in the square it differs from what is kept.</summary>
    private RenderTexture? drawn;
    private readonly List<Rect> spoilt = [];

    /// <summary>Finds from where the light looks at one part of the view: from the same place as before, if that will do. False without shadows.</summary>
    public bool Place(CullingResults seen, int light, int part, int parts, Vector3 ratios, int edge, float near,
        out Matrix4x4 view, out Matrix4x4 projection, out ShadowSplit split)
    {
        if (!seen.ComputeShadowSplit(light, part, parts, ratios, edge, near, out view, out projection, out split)) return false;
        var (wanted, held) = (split.CullingSphere, eye.Split.CullingSphere);
        var sun = seen.VisibleLights[light].Matrix;
        float reach = wanted.W * (1 + Spare);
        if (fittedFor != (sun, edge, near, seen.Lowest) || held.W != reach || Vector3.Distance(wanted.AsVector3(), held.AsVector3()) > reach - wanted.W)
        {
            fittedFor = (sun, edge, near, seen.Lowest);
            wanted.W = reach;
            eye.Split = ShadowFit.Fit(wanted, sun, edge, near, seen.ReachBehind(wanted, sun), out eye.View, out eye.Projection);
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
        if (isWhole) casters = seen.KeepSeenShadows(casters, light);
        context.DrawCasters(seen, casters, RenderContext.ShadowTags);
        if (isKept && isWhole) NoteAreas(casters);
        else Spoil();
    }

    /// <summary>Somebody else has drawn into the square.</summary>
    public void Spoil()
    {
        spoilt.Clear();
        spoilt.Add(new Rect(0, 0, fittedFor.Edge, fittedFor.Edge));
    }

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
            if (Resting.IsAtRest(slots[i])) continue;
            (slots[i], slots[moving]) = (slots[moving], slots[i]);
            moving++;
        }

        return moving;
    }

    private ulong KeyOf(ReadOnlySpan<int> slots) => Resting.KeyOf(slots) + (uint)HashCode.Combine(eye.Split, fittedFor.Edge);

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
        source.SetTexture(blitTexture, PrepareResting(fittedFor.Edge));
        for (int i = 0; i < spoilt.Count; i++)
        {
            SetScissor(square, spoilt[i]);
            Blitter.Cover(BuiltInMaterials.Depth, 0, source);
        }
    }

    private void SetScissor(int square, Rect area) => RenderState.SetScissor((square * fittedFor.Edge) + (int)area.X, (int)area.Y, (int)area.Width, (int)area.Height);

    /// <summary>Remembers the pixels that things may have touched, however they turn. Neighbours share one area where that is no larger than theirs.</summary>
    private void NoteAreas(ReadOnlySpan<int> slots)
    {
        spoilt.Clear();
        foreach (int slot in slots)
        {
            var area = AreaOf(slot);
            if (area.Width <= 0 || area.Height <= 0) continue;
            for (int i = spoilt.Count - 1; i >= 0; i--)
            {
                var joined = Rect.FromMinMax(Vector2.Min(area.Min, spoilt[i].Min), Vector2.Max(area.Max, spoilt[i].Max));
                if (joined.Width * joined.Height > (area.Width * area.Height) + (spoilt[i].Width * spoilt[i].Height)) continue;
                area = joined;
                spoilt.RemoveAt(i);
            }

            spoilt.Add(area);
        }
    }

    private Rect AreaOf(int slot)
    {
        var middle = Vector3.Transform(RenderWorld.CenterOf(slot), eye.Split.ViewProjection);
        var (place, reach) = (new Vector2(middle.X, middle.Y), new Vector2(RenderWorld.ExtentsOf(slot).Length() / eye.Split.CullingSphere.W));
        float half = fittedFor.Edge / 2f;
        var (from, to) = (Vector2.Clamp(place - reach, -Vector2.One, Vector2.One), Vector2.Clamp(place + reach, -Vector2.One, Vector2.One));
        return from == to ? default : Rect.FromMinMax(Floor((from + Vector2.One) * half), Floor((to + Vector2.One) * half) + Vector2.One);

        static Vector2 Floor(Vector2 place) => new(MathF.Floor(place.X), MathF.Floor(place.Y));
    }
}
