using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>The last cascade of a shadow map: the distant shadows of large static objects, such as the terrain.</summary>
/// <remarks>
/// It surrounds the camera, so that turning the camera doesn't redraw it, and follows the camera in steps. When its objects change, for
/// example while a scene loads, it is redrawn once they have stopped changing.
/// </remarks>
internal sealed class DistantShadows
{
    /// <summary>The distance that the camera may move before the cascade follows, as a fraction of its radius.</summary>
    public const float Step = 1f / 8;

    /// <summary>The minimum radius of an object that casts distant shadows, in metres. Smaller shadows are hardly visible from afar.</summary>
    public const float MinSize = 1.3f;

    /// <summary>The interval between checks for changed shadow casters, which take time and are never urgent.</summary>
    private const int FramesBetweenChecks = 16;

    private readonly LodFilter lodFilter = new();
    private (Matrix4x4 Sun, int Edge, float Radius) fittedFor;
    private (Matrix4x4 View, Matrix4x4 Projection, ShadowSplit Split) lightView;
    private (RenderTexture? Map, int Place) drawn;
    private ulong drawnKey;
    private ulong lastKey;
    private int lastCheckFrame;

    public ShadowSplit Split => lightView.Split;

    /// <summary>Redraws the cascade if it has moved, or if its shadow casters or its place in the map have changed.</summary>
    /// <param name="tile">The index of the cascade's tile in the map.</param>
    /// <param name="bias">The same as <see cref="CascadedShadowMap.Bias"/>.</param>
    public void Draw(RenderContext context, CullingResults seen, RenderTexture map, int tile, Vector2 bias)
    {
        bool isPlaced = Place(seen, map.Height);
        bool isFresh = !isPlaced || drawn != (map, tile);
        if (!isFresh && !ShaderWarmUp.IsRunning && RenderWorld.RefreshCount - lastCheckFrame < FramesBetweenChecks) return;
        lastCheckFrame = RenderWorld.RefreshCount;

        var casters = context.FindDistantCasters(seen, seen.Sun, lightView.Split, lodFilter);
        ulong key = StaticShadowCasters.HashOf(casters);
        bool isSettled = key == lastKey;
        lastKey = key;
        if (!isFresh && (key == drawnKey || !isSettled)) return;
        // During the shader warm-up, the map is incomplete.
        drawnKey = ShaderWarmUp.IsRunning ? 0 : key;
        drawn = (map, tile);

        Targets.Bind(map);
        int edge = map.Height, inside = edge - (2 * CachedShadowMap.Border);
        RenderState.SetViewport(tile * edge, 0, edge, edge);
        RenderState.SetScissor(tile * edge, 0, edge, edge);
        Targets.Clear(depth: true, color: false, default);
        RenderState.SetScissor((tile * edge) + CachedShadowMap.Border, CachedShadowMap.Border, inside, inside);
        ShaderGlobals.SetVector(CascadedShadowMap.BiasId, new Vector4(bias * (2 * lightView.Split.CullingSphere.W / edge), 0, 0));
        context.SetViewProjection(lightView.View, lightView.Projection);
        context.DrawCasters(seen, casters, RenderContext.ShadowTags);
    }

    /// <summary>Centres the cascade on the camera, or returns true if it can stay in place.</summary>
    /// <param name="edge">The cascade's size in pixels.</param>
    private bool Place(CullingResults seen, int edge)
    {
        var sun = seen.VisibleLights[seen.Sun].Matrix;
        float radius = seen.Parameters.DistantShadowDistance / (1 - Step);
        Matrix4x4.Invert(seen.Parameters.View, out var view);
        if (fittedFor == (sun, edge, radius) && Vector3.Distance(view.Translation, lightView.Split.CullingSphere.AsVector3()) < radius * Step) return true;
        fittedFor = (sun, edge, radius);
        lightView.Split = CascadeFitting.Fit(new Vector4(view.Translation, radius), sun, edge, 0, radius, out lightView.View, out lightView.Projection);
        return false;
    }
}
