using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws the shadows of the sun into one map: a square for each part of the view, side by side.</summary>
internal sealed class SunShadows
{
    private const int MostParts = 4;

    private static readonly PropertyId map = "_MainLightShadowmapTexture";
    private static readonly PropertyId mapSize = "_MainLightShadowmapSize";
    private static readonly PropertyId parameters = "_MainLightShadowParams";
    private static readonly PropertyId worldToShadow = "_MainLightWorldToShadow";
    private static readonly PropertyId radii = "_CascadeShadowSplitSphereRadii";
    private static readonly PropertyId bias = "_ShadowBias";
    private static readonly PropertyId lightDirection = "_LightDirection";
    private static readonly PropertyId[] spheres =
    [
        "_CascadeShadowSplitSpheres0", "_CascadeShadowSplitSpheres1", "_CascadeShadowSplitSpheres2", "_CascadeShadowSplitSpheres3",
    ];

    private readonly Matrix4x4[] matrices = new Matrix4x4[MostParts + 1];
    private RenderTexture? texture;

    /// <summary>Draws the map for what a camera sees, or tells the shaders that there is no shadow.</summary>
    public void Draw(RenderContext context, CullingResults seen, int sun, int parts, int resolution)
    {
        parts = Math.Clamp(parts, 1, MostParts);
        if (sun < 0 || seen.VisibleLights[sun].Light is not { } light || light.Shadows == LightShadows.None || seen.Parameters.ShadowDistance <= 0)
        {
            ShaderGlobals.SetTexture(map, null);
            ShaderGlobals.SetVector(parameters, Vector4.Zero);
            return;
        }

        var ratios = parts switch
        {
            2 => new Vector3(Quality.Current.ShadowSplit, 1, 1),
            3 => new Vector3(Quality.Current.ShadowSplits.Y, Quality.Current.ShadowSplits.Z, 1),
            _ => Quality.Current.ShadowSplits,
        };
        Targets.Bind(Map(parts * resolution, resolution));
        Targets.Clear(depth: true, color: false, default);
        var radius = Vector4.Zero;
        for (int i = 0; i < MostParts; i++)
        {
            if (i >= parts || !seen.ComputeShadowSplit(sun, i, parts, ratios, resolution, light.ShadowNearPlane, out var view, out var projection, out var split))
            {
                // Beyond the last part everything is lit: this matrix takes any place before the map's near side.
                matrices[i] = default;
                ShaderGlobals.SetVector(spheres[i], default);
                continue;
            }

            DrawPart(context, seen, sun, i, resolution, view, projection, split);
            matrices[i] = view * projection * ToPart(i, parts);
            ShaderGlobals.SetVector(spheres[i], split.CullingSphere);
            radius[i] = split.CullingSphere.W * split.CullingSphere.W;
        }

        Publish(light, radius, parts * resolution, resolution);
    }

    public void Free()
    {
        EngineObject.DestroyNow(texture);
        texture = null;
    }

    private static void DrawPart(RenderContext context, CullingResults seen, int sun, int index, int resolution, in Matrix4x4 view, in Matrix4x4 projection, in ShadowSplit split)
    {
        var light = seen.VisibleLights[sun];
        float pixel = split.CullingSphere.W * 2 / resolution;
        ShaderGlobals.SetVector(bias, new Vector4(-pixel * light.Light.ShadowBias, -pixel * light.Light.ShadowNormalBias, 0, 0));
        ShaderGlobals.SetVector(lightDirection, new Vector4(-light.Forward, 0));
        RenderState.SetViewport(index * resolution, 0, resolution, resolution);
        RenderState.SetScissor((index * resolution) + 1, 1, resolution - 2, resolution - 2);
        context.SetViewProjection(view, projection);
        context.DrawShadows(seen, sun, split);
        RenderState.DisableScissor();
    }

    /// <summary>From -1..1 to the place of a part in the map.</summary>
    private static Matrix4x4 ToPart(int index, int parts) =>
        Matrix4x4.CreateScale(0.5f / parts, 0.5f, 0.5f) * Matrix4x4.CreateTranslation((index + 0.5f) / parts, 0.5f, 0.5f);

    private void Publish(Light light, Vector4 radius, int width, int height)
    {
        ShaderGlobals.SetTexture(map, texture);
        ShaderGlobals.SetVector(mapSize, new Vector4(1f / width, 1f / height, width, height));
        ShaderGlobals.SetVector(parameters, new Vector4(light.ShadowStrength, light.Shadows == LightShadows.Soft ? 1 : 0, 0, 0));
        ShaderGlobals.SetMatrices(worldToShadow, matrices);
        ShaderGlobals.SetVector(radii, radius);
    }

    private RenderTexture Map(int width, int height)
    {
        if (texture && (texture!.Width != width || texture.Height != height)) Free();
        return texture ??= new RenderTexture(new RenderTextureDescription(width, height, TextureFormat.ShadowMap, 16)) { Name = "Sun shadows" };
    }
}
