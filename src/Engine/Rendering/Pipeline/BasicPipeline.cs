using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>The engine's own forward render pipeline: the sun with its shadows, further lights, ambient light, fog and tone mapping.</summary>
/// <remarks>
/// World cameras without a target texture share one HDR render target, to which tone mapping is applied. Cameras that show only the
/// interface draw over the result. That has no depth: models in the interface need the game's own pipeline.
/// </remarks>
public sealed class BasicPipeline : RenderPipeline
{
    /// <summary>The layer of the interface. A camera that draws only this layer draws after tone mapping.</summary>
    public const int InterfaceLayer = 5;

    private const int ShadowResolution = 1024;

    private static readonly PropertyId time = "_Time";
    private static readonly PropertyId linearTarget = "_LinearTarget";
    private static readonly PropertyId shadowMap = "_MainLightShadowmapTexture";
    private static readonly PassTags forward = new("UniversalForward", "SRPDefaultUnlit", "Always");

    private readonly CascadedShadowMap shadows = new();
    private readonly LightGlobals lights = new();
    private RenderTexture? sharedTarget;

    /// <summary>Whether nothing has been drawn to the window in this frame, so that it still has the content of an earlier one.</summary>
    private bool isEmpty;

    /// <summary>The corners of the area that cameras have drawn so far in the shared render target, in pixels.</summary>
    private Vector2 drawnFrom, drawnTo;

    /// <summary>Samples per pixel for anti-aliasing (MSAA); 1 for none.</summary>
    public int Samples { get; set; } = 1;

    protected internal override void Render(RenderContext context, IReadOnlyList<Camera> cameras)
    {
        // Only left over when the last frame failed.
        Drop();
        float now = Time.ShaderTime;
        ShaderGlobals.SetVector(time, new Vector4(now / 20, now, now * 2, now * 3));
        for (int i = 0; i < cameras.Count; i++)
            if (cameras[i].TargetTexture) Draw(context, cameras[i], cameras[i].TargetTexture, Quality.Current.ShadowDistance);

        isEmpty = true;
        for (int i = 0; i < cameras.Count; i++)
            if (!cameras[i].TargetTexture) DrawOnScreen(context, cameras[i]);

        Finish();
        ShaderGlobals.SetFloat(linearTarget, 0);
        context.Submit();
    }

    protected override void Dispose(bool disposing)
    {
        shadows.Free();
        base.Dispose(disposing);
    }

    // ---- Cameras ---------------------------------------------------------------------------------------------

    private void DrawOnScreen(RenderContext context, Camera camera)
    {
        if (camera.CullingMask == LayerMask.Of(InterfaceLayer))
        {
            if (sharedTarget) Finish();
            else if (isEmpty) EmptyWindow();
            Draw(context, camera, null, shadowDistance: 0);
            return;
        }

        if (!sharedTarget) Begin();
        var area = camera.PixelRect;
        (drawnFrom, drawnTo) = (Vector2.Min(drawnFrom, area.Min), Vector2.Max(drawnTo, area.Max));
        Draw(context, camera, sharedTarget, Quality.Current.ShadowDistance);
    }

    private void Draw(RenderContext context, Camera camera, RenderTexture? target, float shadowDistance)
    {
        var seen = context.Cull(new CullingParameters(camera) { ShadowDistance = MathF.Min(shadowDistance * camera.ShadowReach, camera.Far) });
        lights.Publish(seen, seen.Sun);
        SkyFogGlobals.Publish(RenderSettings.Current, seen, seen.Sun);
        DrawShadows(context, seen);

        context.SetCamera(camera);
        ShaderGlobals.SetFloat(linearTarget, target ? 1 : 0);
        Clear(camera, target);
        context.DrawRenderers(seen, new DrawSettings(forward, DrawOrder.FrontToBack) { LastQueue = DrawSettings.LastSolidQueue, WithLights = true });
        context.DrawProjectors(seen, forward);
        if (camera.Clear == CameraClear.Sky) context.DrawSky(camera);
        context.DrawRenderers(seen, new DrawSettings(forward, DrawOrder.BackToFront) { FirstQueue = DrawSettings.LastSolidQueue + 1, WithLights = true });
        RenderState.DisableScissor();
        context.RaiseAfterDraw(camera);
        if (target) ApplyImageEffects(context, camera, target!);
    }

    /// <summary>Draws the shadow map of the sun. Without a sun that casts shadows, disables them in the shaders.</summary>
    private void DrawShadows(RenderContext context, CullingResults seen)
    {
        float distance = seen.Parameters.ShadowDistance;
        var sun = seen.Sun < 0 || distance <= 0 ? null : seen.VisibleLights[seen.Sun].Light;
        var kind = sun.OrNull()?.Shadows ?? LightShadows.None;
        ShaderGlobals.SetKeyword("_MAIN_LIGHT_SHADOWS", kind != LightShadows.None);
        ShaderGlobals.SetKeyword("_SHADOWS_SOFT", kind == LightShadows.Soft);
        if (kind == LightShadows.None) return;

        int parts = Math.Clamp(Quality.Current.ShadowCascades, 1, ShadowGlobals.MaxCascades);
        var ratios = parts == 2 ? new Vector3(Quality.Current.ShadowSplit, 1, 1) : new Vector3(Quality.Current.ShadowSplits.Y, Quality.Current.ShadowSplits.Z, 1);
        shadows.Begin(ShadowResolution, parts);
        for (int i = 0; i < parts; i++) shadows.Draw(context, seen, i, parts, ratios, out _);
        RenderState.DisableScissor();
        ShaderGlobals.SetTexture(shadowMap, shadows.Map);
        shadows.Values.Publish(sun!.ShadowStrength, distance, shadows.Map!, kind == LightShadows.Soft ? Quality.Current.ShadowSamples : 1);
    }

    /// <summary>Binds the camera's viewport in a texture, or in the window for null, and clears it by the camera's settings.</summary>
    private static void Clear(Camera camera, RenderTexture? target)
    {
        Targets.Bind(target);
        var area = camera.PixelRect;
        RenderState.SetViewport((int)area.X, (int)area.Y, (int)area.Width, (int)area.Height);
        RenderState.SetScissor((int)area.X, (int)area.Y, (int)area.Width, (int)area.Height);
        if (camera.Clear != CameraClear.Nothing)
            Targets.Clear(depth: true, color: camera.Clear == CameraClear.SolidColor, camera.Background.ToLinear());
    }

    private static void ApplyImageEffects(RenderContext context, Camera camera, RenderTexture target)
    {
        if (!context.HasImageEffects(camera)) return;
        var spare = RenderTexture.GetTemporary(target.Description, TextureFilter.Bilinear, "Picture");
        if (context.RunImageEffects(camera, target, spare) == spare) Blitter.Blit(spare, target);
        RenderTexture.ReleaseTemporary(spare);
    }

    // ---- The render target shared by world cameras -----------------------------------------------------------

    private void Begin()
    {
        // Half floats: the packed format is smaller, but its few steps of blue show as bands in a clear sky.
        var description = new RenderTextureDescription(GraphicsDevice.ScreenWidth, GraphicsDevice.ScreenHeight, TextureFormat.Rgba16F, 24, Samples);
        sharedTarget = RenderTexture.GetTemporary(description, TextureFilter.Point, "World");
        (drawnFrom, drawnTo) = (new Vector2(float.MaxValue), Vector2.Zero);
        Targets.Bind(sharedTarget);
        Targets.Clear(depth: true, color: true, Color.Black);
    }

    /// <summary>Copies the shared render target, if there is one, to the window with tone mapping, and releases it.</summary>
    private void Finish()
    {
        if (!sharedTarget) return;
        var drawn = Rect.FromMinMax(drawnFrom, drawnTo);
        if (drawn == new Rect(0, 0, sharedTarget!.Width, sharedTarget.Height))
        {
            Blitter.Blit(sharedTarget, null, BuiltInMaterials.Finish);
        }
        else
        {
            // Outside the drawn area, the window keeps its content.
            var finished = RenderTexture.GetTemporary(new RenderTextureDescription(sharedTarget.Width, sharedTarget.Height), TextureFilter.Point, "Finished");
            Blitter.Blit(sharedTarget, finished, BuiltInMaterials.Finish);
            Blitter.Show(finished, drawn);
            RenderTexture.ReleaseTemporary(finished);
        }

        isEmpty = false;
        Drop();
    }

    /// <summary>Clears the window for an interface without a world behind it.</summary>
    private void EmptyWindow()
    {
        Targets.Bind(null);
        Targets.Clear(depth: true, color: true, Color.Black);
        isEmpty = false;
    }

    private void Drop()
    {
        RenderTexture.ReleaseTemporary(sharedTarget);
        sharedTarget = null;
    }
}
