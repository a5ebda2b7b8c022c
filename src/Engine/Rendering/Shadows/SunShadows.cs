using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws the shadows of the sun into one map: a square for each part of the view, side by side.</summary>
internal sealed class SunShadows
{
    private static readonly PropertyId map = "_MainLightShadowmapTexture";
    private static readonly PropertyId bias = "_ShadowBias";

    private readonly ShadowValues values = new();
    private readonly ShadowSplit[] squares = new ShadowSplit[ShadowValues.Squares];
    private RenderTexture? texture;

    /// <summary>Draws the map for what a camera sees, or tells the shaders that nothing throws shadows.</summary>
    public void Draw(RenderContext context, CullingResults seen, int sun, int parts, int resolution)
    {
        float distance = seen.Parameters.ShadowDistance;
        var kind = sun < 0 || distance <= 0 ? LightShadows.None : seen.VisibleLights[sun].Light.Shadows;
        ShaderGlobals.SetKeyword("_MAIN_LIGHT_SHADOWS", kind != LightShadows.None);
        ShaderGlobals.SetKeyword("_SHADOWS_SOFT", kind == LightShadows.Soft);
        if (kind == LightShadows.None) return;

        parts = Math.Clamp(parts, 1, ShadowValues.Squares);
        int first = ShadowValues.SquareOf(0, parts);
        Targets.Bind(Map(resolution));
        Targets.Clear(depth: true, color: false, default);
        ShaderGlobals.SetVector(bias, Vector4.Zero);
        var splits = SplitsFor(parts);
        values.Clear();
        for (int i = 0; i < parts; i++)
        {
            seen.ComputeShadowSplit(sun, i, parts, splits, resolution, seen.VisibleLights[sun].Light.ShadowNearPlane, out var view, out var projection, out squares[first + i]);
            SetSquare(first + i, resolution);
            context.SetViewProjection(view, projection);
            context.DrawShadows(seen, sun, squares[first + i], squares.AsSpan(first, i));
            RenderState.DisableScissor();
            values.Set(first + i, squares[first + i].ViewProjection);
        }

        ShaderGlobals.SetTexture(map, texture);
        values.Publish(seen.VisibleLights[sun].Light.ShadowStrength, distance, resolution);
    }

    public void Free()
    {
        EngineObject.DestroyNow(texture);
        texture = null;
    }

    private static Vector3 SplitsFor(int parts) => parts switch
    {
        2 => new Vector3(Quality.Current.ShadowSplit, 1, 1),
        _ => new Vector3(Quality.Current.ShadowSplits.Y, Quality.Current.ShadowSplits.Z, 1),
    };

    private static void SetSquare(int square, int edge)
    {
        RenderState.SetViewport(square * edge, 0, edge, edge);
        // The edge stays empty: samples that reach over it find light, not the next square.
        RenderState.SetScissor((square * edge) + 2, 2, edge - 4, edge - 4);
    }

    private RenderTexture Map(int edge)
    {
        if (texture && texture!.Height != edge) Free();
        return texture = texture.OrNull() ?? new RenderTexture(new RenderTextureDescription(edge * ShadowValues.Squares, edge, TextureFormat.ShadowMap, 16)) { Name = "Sun shadows" };
    }
}
