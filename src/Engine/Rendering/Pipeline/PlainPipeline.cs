using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>The layer's own way to draw: one sun with soft shadows, light from the sky, fog, and a gentle finish.</summary>
/// <remarks>
/// World cameras share one picture in amounts of light. It is finished once: before the first camera that only shows the interface,
/// which draws over the finished picture, or at the end. That has no depth: models in the interface need the game's pipeline.
/// </remarks>
public sealed class PlainPipeline : RenderPipeline
{
    /// <summary>The layer of the interface. A camera that sees nothing else draws over the finished picture.</summary>
    public const int InterfaceLayer = 5;

    private const int ShadowResolution = 1024;

    private static readonly PropertyId time = "_Time";
    private static readonly PropertyId linearTarget = "_LinearTarget";
    private static readonly PropertyId shadowMap = "_MainLightShadowmapTexture";
    private static readonly PassTags forward = new("UniversalForward", "SRPDefaultUnlit", "Always");

    private readonly SunShadows shadows = new();
    private readonly LightValues lights = new();
    private RenderTexture? picture;

    /// <summary>What the last frames left in the window is still there.</summary>
    private bool isEmpty;

    /// <summary>The corners of what has been drawn of the picture.</summary>
    private Vector2 drawnFrom, drawnTo;

    /// <summary>Samples for each pixel at the edges of things: 1 for none extra, 4 for smooth ones at twice the cost.</summary>
    public int Samples { get; set; } = 1;

    protected internal override void Render(RenderContext context, IReadOnlyList<Camera> cameras)
    {
        // Something is left only when the last frame failed half way.
        Drop();
        float now = (float)Time.GameTime;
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
            if (picture) Finish();
            else if (isEmpty) EmptyWindow();
            Draw(context, camera, null, shadowDistance: 0);
            return;
        }

        if (!picture) Begin();
        var area = camera.PixelRect;
        (drawnFrom, drawnTo) = (Vector2.Min(drawnFrom, area.Min), Vector2.Max(drawnTo, area.Max));
        Draw(context, camera, picture, Quality.Current.ShadowDistance);
    }

    private void Draw(RenderContext context, Camera camera, RenderTexture? target, float shadowDistance)
    {
        var seen = context.Cull(new CullingParameters(camera) { ShadowDistance = MathF.Min(shadowDistance * camera.ShadowReach, camera.Far) });
        lights.Publish(seen, seen.Sun);
        AirValues.Publish(RenderSettings.Current, seen, seen.Sun);
        DrawShadows(context, seen);

        context.SetCamera(camera);
        ShaderGlobals.SetFloat(linearTarget, target ? 1 : 0);
        Clear(camera, target);
        context.DrawRenderers(seen, new DrawSettings(forward, DrawOrder.FrontToBack) { LastQueue = DrawSettings.LastSolidQueue, WithLights = true });
        context.DrawProjectors(seen, forward);
        if (camera.Clear == CameraClear.Sky) context.DrawSky(camera);
        context.DrawRenderers(seen, new DrawSettings(forward, DrawOrder.BackToFront) { FirstQueue = DrawSettings.LastSolidQueue + 1, WithLights = true });
        RenderState.DisableScissor();
        context.TellDrawn(camera);
        if (target) ChangePicture(context, camera, target!);
    }

    /// <summary>Draws the shadows of the sun, or tells the shaders that there are none.</summary>
    private void DrawShadows(RenderContext context, CullingResults seen)
    {
        float distance = seen.Parameters.ShadowDistance;
        var sun = seen.Sun < 0 || distance <= 0 ? null : seen.VisibleLights[seen.Sun].Light;
        var kind = sun.OrNull()?.Shadows ?? LightShadows.None;
        ShaderGlobals.SetKeyword("_MAIN_LIGHT_SHADOWS", kind != LightShadows.None);
        ShaderGlobals.SetKeyword("_SHADOWS_SOFT", kind == LightShadows.Soft);
        if (kind == LightShadows.None) return;

        int parts = Math.Clamp(Quality.Current.ShadowCascades, 1, ShadowValues.Squares);
        var ratios = parts == 2 ? new Vector3(Quality.Current.ShadowSplit, 1, 1) : new Vector3(Quality.Current.ShadowSplits.Y, Quality.Current.ShadowSplits.Z, 1);
        shadows.Begin(ShadowResolution, parts);
        for (int i = 0; i < parts; i++) shadows.Draw(context, seen, i, parts, ratios, out _);
        RenderState.DisableScissor();
        ShaderGlobals.SetTexture(shadowMap, shadows.Map);
        shadows.Values.Publish(sun!.ShadowStrength, distance, shadows.Map!, kind == LightShadows.Soft ? Quality.Current.ShadowSamples : 1);
    }

    /// <summary>Binds the camera's part of the target and makes it as empty as the camera wants it.</summary>
    private static void Clear(Camera camera, RenderTexture? target)
    {
        Targets.Bind(target);
        var area = camera.PixelRect;
        RenderState.SetViewport((int)area.X, (int)area.Y, (int)area.Width, (int)area.Height);
        RenderState.SetScissor((int)area.X, (int)area.Y, (int)area.Width, (int)area.Height);
        if (camera.Clear != CameraClear.Nothing)
            Targets.Clear(depth: true, color: camera.Clear == CameraClear.SolidColor, camera.Background.ToLinear());
    }

    private static void ChangePicture(RenderContext context, Camera camera, RenderTexture target)
    {
        if (!context.HasPictureHooks(camera)) return;
        var spare = RenderTexture.GetTemporary(target.Description, TextureFilter.Bilinear, "Picture");
        if (context.RunPictureHooks(camera, target, spare) == spare) Blitter.Blit(spare, target);
        RenderTexture.ReleaseTemporary(spare);
    }

    // ---- The picture that world cameras share ----------------------------------------------------------------

    private void Begin()
    {
        // Half floats: the packed format is smaller, but its few steps of blue show as bands in a clear sky.
        var description = new RenderTextureDescription(GraphicsDevice.ScreenWidth, GraphicsDevice.ScreenHeight, TextureFormat.Rgba16F, 24, Samples);
        picture = RenderTexture.GetTemporary(description, TextureFilter.Point, "World");
        (drawnFrom, drawnTo) = (new Vector2(float.MaxValue), Vector2.Zero);
        Targets.Bind(picture);
        Targets.Clear(depth: true, color: true, Color.Black);
    }

    /// <summary>Puts what world cameras have drawn on the screen, encoded.</summary>
    private void Finish()
    {
        if (!picture) return;
        var drawn = Rect.FromMinMax(drawnFrom, drawnTo);
        if (drawn == new Rect(0, 0, picture!.Width, picture.Height))
        {
            Blitter.Blit(picture, null, BuiltInMaterials.Finish);
        }
        else
        {
            // Around what was drawn, the window stays as it is.
            var finished = RenderTexture.GetTemporary(new RenderTextureDescription(picture.Width, picture.Height), TextureFilter.Point, "Finished");
            Blitter.Blit(picture, finished, BuiltInMaterials.Finish);
            Blitter.Show(finished, drawn);
            RenderTexture.ReleaseTemporary(finished);
        }

        isEmpty = false;
        Drop();
    }

    /// <summary>Gives an interface without a world behind it something to lie on.</summary>
    private void EmptyWindow()
    {
        Targets.Bind(null);
        Targets.Clear(depth: true, color: true, Color.Black);
        isEmpty = false;
    }

    private void Drop()
    {
        RenderTexture.ReleaseTemporary(picture);
        picture = null;
    }
}
