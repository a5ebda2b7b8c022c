/*
 * Renders the sun's shadow depth into one strip texture, a square per part of the view, and gives
 * shaders what they need to sample it. Draw settles the kind of shadow, binds and clears the
 * strip, then computes each part, renders it through DrawPart and records it in the shared values,
 * which are published last. The texture is kept between calls until its size changes or Free drops
 * it.
 */
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws the shadows of the sun into one map: a square for each part of the view, side by side.</summary>
internal sealed class SunShadows
{
    private static readonly PropertyId map = "_MainLightShadowmapTexture";
    private static readonly PropertyId bias = "_ShadowBias";

    private readonly ShadowValues values = new();
    private RenderTexture? texture;

    /// <summary>Draws the map for what a camera sees, or tells the shaders that nothing throws shadows.</summary>
    public void Draw(RenderContext context, CullingResults seen, int sun, int parts, int resolution)
    {
        float distance = seen.Parameters.ShadowDistance;
        // A negative index means no sun; testing it first keeps it from indexing VisibleLights.
        var kind = sun < 0 || distance <= 0 ? LightShadows.None : seen.VisibleLights[sun].Light.Shadows;
        // Keywords are global and persist, so both are set before the early return: otherwise a
        // frame without shadows would keep the previous state.
        ShaderGlobals.SetKeyword("_MAIN_LIGHT_SHADOWS", kind != LightShadows.None);
        ShaderGlobals.SetKeyword("_SHADOWS_SOFT", kind == LightShadows.Soft);
        if (kind == LightShadows.None) return;

        parts = Math.Clamp(parts, 1, ShadowValues.MostParts);
        Targets.Bind(Map(parts * resolution, resolution));
        // Clears all parts at once, so it must precede the loop.
        Targets.Clear(depth: true, color: false, default);
        ShaderGlobals.SetVector(bias, Vector4.Zero);
        var splits = SplitsFor(parts);
        for (int i = 0; i < parts; i++)
        {
            seen.ComputeShadowSplit(sun, i, parts, splits, resolution, seen.VisibleLights[sun].Light.ShadowNearPlane, out var view, out var projection, out var split);
            DrawPart(context, seen, sun, i, resolution, view, projection, split);
            // With a distance of 50 and a first split of 0.2, part 0 ends at 10; the last part
            // ignores its split and ends at 50.
            values.Set(i, parts, i < parts - 1 ? splits[i] * distance : distance, view, projection);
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

    private static void DrawPart(RenderContext context, CullingResults seen, int sun, int index, int resolution, in Matrix4x4 view, in Matrix4x4 projection, in ShadowSplit split)
    {
        // For index 1 and resolution 1024, the viewport starts at 1024 and the scissor spans 1026
        // to 2046.
        RenderState.SetViewport(index * resolution, 0, resolution, resolution);
        // The edge stays empty: samples that reach over it find light, not the next part.
        RenderState.SetScissor((index * resolution) + 2, 2, resolution - 4, resolution - 4);
        context.SetViewProjection(view, projection);
        context.DrawShadows(seen, sun, split);
        RenderState.DisableScissor();
    }

    /// <summary>
    /// Free also nulls the field, so a changed size leads to a new texture below.
    /// </summary>
    private RenderTexture Map(int width, int height)
    {
        if (texture && (texture!.Width != width || texture.Height != height)) Free();
        return texture = texture.OrNull() ?? new RenderTexture(new RenderTextureDescription(width, height, TextureFormat.ShadowMap, 16)) { Name = "Sun shadows" };
    }
}
