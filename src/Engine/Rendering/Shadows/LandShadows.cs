using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>The last square of a shadow map: all that is large and rests, as far as one looks.</summary>
/// <remarks>
/// It lies around the eye, not ahead of it, and follows in steps: turning never has it drawn anew. Neither do passers-by who stop,
/// since only what is larger than a man counts. While things come and go it shows what it showed before.
/// </remarks>
internal sealed class LandShadows
{
    /// <summary>How far the eye may go before the square follows, as a share of its radius.</summary>
    public const float Step = 1f / 8;

    /// <summary>What reaches less far from its middle, in metres, throws no shadow that one would miss from afar.</summary>
    public const float LeastSize = 1.3f;

    /// <summary>Looking for what has changed takes time, and none of it is urgent.</summary>
    private const int FramesBetweenLooks = 16;

    private readonly DistanceFilter forms = new();
    private (Matrix4x4 Sun, int Edge, float Radius) fittedFor;
    private (Matrix4x4 View, Matrix4x4 Projection, ShadowSplit Split) eye;
    private (RenderTexture? Map, int Place) drawn;
    private ulong drawnKey;
    private ulong lastKey;
    private int lastLook;

    public ShadowSplit Split => eye.Split;

    /// <summary>Brings the square up to date, if it is time for that.</summary>
    /// <param name="place">Where in the map the square lies.</param>
    public void Draw(RenderContext context, CullingResults seen, RenderTexture map, int place, Vector2 bias)
    {
        bool isPlaced = Place(seen, map.Height);
        bool isFresh = !isPlaced || drawn != (map, place);
        if (!isFresh && !FirstDraws.AreAlone && RenderWorld.RefreshCount - lastLook < FramesBetweenLooks) return;
        lastLook = RenderWorld.RefreshCount;

        var casters = context.FindLand(seen, seen.Sun, eye.Split, forms);
        ulong key = Resting.KeyOf(casters);
        bool isSettled = key == lastKey;
        lastKey = key;
        if (!isFresh && (key == drawnKey || !isSettled)) return;
        // While programs meet the device, not all of it is drawn.
        drawnKey = FirstDraws.AreAlone ? 0 : key;
        drawn = (map, place);

        Targets.Bind(map);
        int edge = map.Height, inside = edge - (2 * KeptShadows.Border);
        RenderState.SetViewport(place * edge, 0, edge, edge);
        RenderState.SetScissor(place * edge, 0, edge, edge);
        Targets.Clear(depth: true, color: false, default);
        RenderState.SetScissor((place * edge) + KeptShadows.Border, KeptShadows.Border, inside, inside);
        ShaderGlobals.SetVector(SunShadows.BiasId, new Vector4(bias * (2 * eye.Split.CullingSphere.W / edge), 0, 0));
        context.SetViewProjection(eye.View, eye.Projection);
        context.DrawCasters(seen, casters, RenderContext.ShadowTags);
    }

    /// <summary>True when the square could stay where it is.</summary>
    private bool Place(CullingResults seen, int edge)
    {
        var sun = seen.VisibleLights[seen.Sun].Matrix;
        float radius = seen.Parameters.LandShadowDistance / (1 - Step);
        Matrix4x4.Invert(seen.Parameters.View, out var view);
        if (fittedFor == (sun, edge, radius) && Vector3.Distance(view.Translation, eye.Split.CullingSphere.AsVector3()) < radius * Step) return true;
        fittedFor = (sun, edge, radius);
        eye.Split = ShadowFit.Fit(new Vector4(view.Translation, radius), sun, edge, 0, radius, out eye.View, out eye.Projection);
        return false;
    }
}
