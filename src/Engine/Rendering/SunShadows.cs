using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws the shadows of the sun into one map: a square for each part of the view, side by side.</summary>
/// <remarks>
/// Only the nearest part is drawn in every frame. The others take turns, with some room around them for the camera to move;
/// when it leaves that, they are drawn at once.
/// </remarks>
internal sealed class SunShadows
{
    private const int MostParts = 3;

    /// <summary>The share of the shadow distance over which shadows fade at its end.</summary>
    private const float Fade = 0.15f;

    /// <summary>How much farther than the view the parts reach that take turns.</summary>
    private const float Room = 1.12f;

    /// <summary>The sun may move on by a tenth of a degree before its shadows do.</summary>
    private const float SameDirection = 0.9999985f;

    private static readonly PropertyId map = "_ShadowMap";
    private static readonly PropertyId parameters = "_ShadowParams";
    private static readonly PropertyId axes = "_ShadowAxes";
    private static readonly PropertyId scales = "_ShadowScales";
    private static readonly PropertyId offsets = "_ShadowOffsets";
    private static readonly PropertyId ends = "_ShadowEnds";
    private static readonly PropertyId bias = "_ShadowBias";

    private readonly Vector4[] axis = new Vector4[3];
    private readonly Vector4[] scale = new Vector4[MostParts];
    private readonly Vector4[] offset = new Vector4[MostParts];

    /// <summary>What the squares show: a sphere of the world each; a radius of 0 for nothing yet.</summary>
    private readonly Vector4[] shown = new Vector4[MostParts];
    private Camera? shownTo;
    private Matrix4x4 shownSun;
    private RenderTexture? texture;

    /// <summary>Draws the map for what a camera sees, or tells the shaders that nothing throws shadows.</summary>
    public void Draw(RenderContext context, CullingResults seen, int sun, int parts, int resolution)
    {
        float distance = seen.Parameters.ShadowDistance;
        var kind = sun < 0 || distance <= 0 ? LightShadows.None : seen.VisibleLights[sun].Light.Shadows;
        ShaderGlobals.SetKeyword("SHADOWS_HARD", kind == LightShadows.Hard);
        ShaderGlobals.SetKeyword("SHADOWS_SOFT", kind == LightShadows.Soft);
        if (kind == LightShadows.None) return;

        parts = Math.Clamp(parts, 1, MostParts);
        Targets.Bind(Map(parts * resolution, resolution));
        Forget(seen, seen.VisibleLights[sun]);
        ShaderGlobals.SetVector(bias, Vector4.Zero);
        var splits = SplitsFor(parts);
        var reach = new Vector4(distance);
        for (int i = 0; i < parts; i++)
        {
            var sphere = ShadowFit.Enclose(seen.Parameters, i, parts, splits);
            bool isDue = i == 0 || (Time.FrameCount % (parts - 1)) == i - 1;
            if (isDue || !Holds(shown[i], sphere)) DrawPart(context, seen, sun, i, parts, resolution, i == 0 ? sphere : sphere with { W = sphere.W * Room });
            if (i < parts - 1) reach[i] = splits[i] * distance;
        }

        Publish(seen.VisibleLights[sun].Light, reach, distance, resolution);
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

    /// <summary>Another camera or another light begins afresh.</summary>
    private void Forget(CullingResults seen, in VisibleLight sun)
    {
        bool isSame = shownTo == seen.Parameters.Camera && Vector3.Dot(sun.Forward, Vector3.Normalize(new Vector3(shownSun.M31, shownSun.M32, shownSun.M33))) > SameDirection;
        if (isSame) return;
        (shownTo, shownSun) = (seen.Parameters.Camera, sun.Matrix);
        Array.Clear(shown);
    }

    private static bool Holds(Vector4 outer, Vector4 inner) => Vector3.Distance(outer.AsVector3(), inner.AsVector3()) + inner.W <= outer.W;

    private void DrawPart(RenderContext context, CullingResults seen, int sun, int index, int parts, int resolution, Vector4 sphere)
    {
        RenderState.SetViewport(index * resolution, 0, resolution, resolution);
        RenderState.SetScissor(index * resolution, 0, resolution, resolution);
        Targets.Clear(depth: true, color: false, default);

        // The edge stays empty: samples that reach over it find light, not the next part.
        RenderState.SetScissor((index * resolution) + 2, 2, resolution - 4, resolution - 4);
        var split = ShadowFit.Fit(sphere, shownSun, resolution, seen.VisibleLights[sun].Light.ShadowNearPlane, out var view, out var projection);
        context.SetViewProjection(view, projection);
        context.DrawShadows(seen, sun, split);
        RenderState.DisableScissor();
        shown[index] = split.CullingSphere;
        Remember(index, parts, view, projection);
    }

    /// <summary>Takes the matrices of a part apart into the axes that all share, and its own scale and offset into its square.</summary>
    private void Remember(int index, int parts, in Matrix4x4 view, in Matrix4x4 projection)
    {
        axis[0] = new Vector4(view.M11, view.M21, view.M31, 0);
        axis[1] = new Vector4(view.M12, view.M22, view.M32, 0);
        axis[2] = new Vector4(view.M13, view.M23, view.M33, 0);
        var toSquare = new Vector3(0.5f / parts, 0.5f, 0.5f);
        var size = new Vector3(projection.M11, projection.M22, projection.M33);
        scale[index] = new Vector4(size * toSquare, 0);
        offset[index] = new Vector4((((view.Translation * size) + projection.Translation) * toSquare) + new Vector3((index + 0.5f) / parts, 0.5f, 0.5f), 0);
    }

    private void Publish(Light light, Vector4 reach, float distance, int resolution)
    {
        ShaderGlobals.SetTexture(map, texture);
        ShaderGlobals.SetVector(parameters, new Vector4(light.ShadowStrength, 1 / (distance * Fade), distance, 1f / resolution));
        ShaderGlobals.SetVectors(axes, axis);
        ShaderGlobals.SetVectors(scales, scale);
        ShaderGlobals.SetVectors(offsets, offset);
        ShaderGlobals.SetVector(ends, reach);
    }

    private RenderTexture Map(int width, int height)
    {
        if (texture && (texture!.Width != width || texture.Height != height)) Free();
        if (!texture) Array.Clear(shown);
        return texture = texture.OrNull() ?? new RenderTexture(new RenderTextureDescription(width, height, TextureFormat.ShadowMap, 16)) { Name = "Sun shadows" };
    }
}
