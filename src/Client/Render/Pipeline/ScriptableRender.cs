using Engine.Graphics;
using Engine.Rendering;
using KX.Game;

namespace CustomPipeline;

/// <summary>Renders the cameras one after the other: culls, runs the passes in their order, and manages the shared render targets.</summary>
public sealed class ScriptableRender : IDisposable
{
    /// <summary>At low quality levels, the depth is copied for objects within this distance, in metres, if their shader reads it.</summary>
    private const float DepthReach = 60;

    private static readonly PropertyId linearTarget = "_LinearTarget";
    private static readonly PropertyId depthTexture = KeywordStrings.CameraDepthTexture;

    public List<ScriptablePass> PrePasses { get; } = [];

    public List<ScriptablePass> MainPasses { get; } = new(17);

    public List<ScriptablePass> UIPasses { get; } = [];

    public List<ScriptablePass> SpecalCameraPasses { get; } = [];

    /// <summary>Render targets that <see cref="EndFrameRendering"/> releases.</summary>
    public static HashSet<RenderTargetHandle> tempTargets { get; } = [];

    private readonly CommandBuffer commandList = CommandBufferPool.Get(KeywordStrings.RVRenderer);
    private SharedCameraTarget image;

    /// <summary>The image of the whole window. Used only while <see cref="image"/> covers a part of it.</summary>
    private SharedCameraTarget background;

    /// <summary>The post-processing profile of the current image; null without one, and once it has been applied.</summary>
    private RVPipelineEffectProfile? imageProfile;
    private (Camera Camera, CullingResults Seen, DrawSettings Settings)? delayed;
    private int screenCameras;

    public ScriptableRender()
    {
        (image, background) = (new SharedCameraTarget(commandList), new SharedCameraTarget(commandList));
        Add(PrePasses, new DrawMainLightPass { name = "DrawMainLightPass" });
        Add(PrePasses, new DrawCharacterShadowPass { name = "DrawCharacterShadowPass" });
        Add(MainPasses, new DrawZPrePass { name = "DrawZPrePass" });
        Add(MainPasses, new DrawOpaquePass { name = "DrawOpaquePass" });
        Add(MainPasses, new DrawAfterOpaquePass { name = "DrawAfterOpaquePass" });
        Add(MainPasses, new DrawSkyboxPass { name = "DrawSkyboxPass" });
        Add(MainPasses, new DrawOutlinePass { name = "DrawOutlinePass" });
        Add(MainPasses, new CopyColorAndDepthPass { name = "CopyColorAndDepthPass" });
        Add(MainPasses, new SSAOPass { name = "SSAOPass" });
        Add(MainPasses, new CloudShadowPass { name = "CloudShadowPass" });
        Add(MainPasses, new PlaneSSRPass { name = "PlaneSSRPass" });
        Add(MainPasses, new DrawTransparentPass { name = "DrawTransparentPass" });
        Add(MainPasses, new DrawDistortionMaskPass { name = "DrawDistortionMaskPass" });
        Add(MainPasses, new ImageEffectsPass { name = "ImageEffectsPass" });
        Add(MainPasses, new DrawBloomPass { name = "DrawBloomPass" });
        Add(MainPasses, new DrawColorAdjustPass { name = "DrawColorAdjustPass" });
        Add(MainPasses, new UberPass { name = "UberPass" });
        Add(MainPasses, new DrawBeforeUIPass { name = "DrawBeforeUIPass" });
        Add(UIPasses, new DrawInterfacePass { name = "DrawInterfacePass" });
        Add(SpecalCameraPasses, new DrawCullingMaskPass { name = "DrawCullingMaskPass" });
    }

    public Camera camera { get; private set; } = null!;

    public IReadOnlyList<Camera> cameras { get; private set; } = [];

    public RenderContext context { get; private set; } = null!;

    /// <summary>The index of the main light among the visible lights; -1 without one.</summary>
    public int mainLightIndex { get; set; }

    /// <summary>The render scale of the most recently rendered camera.</summary>
    public float LastScale { get; private set; } = 1;

    /// <summary>The render target for the camera's colours.</summary>
    public RenderTargetHandle colorTarget => image.Colors[0];

    public RenderTargetHandle depthTarget => image.Depth;

    private static Rect Window => new(0, 0, Screen.Width, Screen.Height);

    internal RenderTextureDescription ImageDescription => image.Description;

    /// <summary>Returns whether the camera's viewport is the whole image, not a part of it.</summary>
    internal bool FillsImage(in ContextStatus status) => image.IsFilledBy(status);

    /// <summary>The bloom settings of the current image: the last <see cref="BloomOptimized"/> on its cameras; null without one.</summary>
    internal BloomOptimized? CameraBloom { get; private set; }

    /// <summary>The shadow map of the main light.</summary>
    internal CascadedShadowMap Shadows { get; } = new();

    /// <param name="ordered">The cameras in the order of rendering: first those of the screen, then those that render into textures.</param>
    /// <param name="onScreen">The number of cameras of the screen.</param>
    internal void Begin(RenderContext frame, IReadOnlyList<Camera> ordered, int onScreen) => (context, cameras, screenCameras) = (frame, ordered, onScreen);

    public void CommitCommandBuffer(CommandBuffer list, bool isClear)
    {
        if (list.Count > 0) context.Execute(list);
        if (isClear) list.Clear();
    }

    public void Dispose()
    {
        foreach (var list in (ReadOnlySpan<List<ScriptablePass>>)[PrePasses, MainPasses, UIPasses, SpecalCameraPasses])
        {
            foreach (var pass in list) pass.Finish();
            list.Clear();
        }

        CommandBufferPool.Release(commandList);
    }

    private void Add(List<ScriptablePass> list, ScriptablePass pass)
    {
        pass.Init(this);
        list.Add(pass);
    }

    // ---- One camera ------------------------------------------------------------------------------------------

    public void RenderingSingleCamera(Camera drawn, RenderContext frame, ref ContextStatus status)
    {
        (camera, context) = (drawn, frame);
        ChoosePostProcessing(ref status);
        float distance = MathF.Min(SceneLook.ShadowDistance, Quality.Current.ShadowDistance) * drawn.ShadowReach;
        status.cullingParameters.ShadowDistance = Math.Clamp(distance, 0, drawn.Far);
        status.cullingParameters.DistantShadowDistance = Math.Clamp(SceneLook.ShadowDistance, 0, drawn.Far);
        status.cullingResults = frame.Cull(status.cullingParameters);
        // Copying a depth that no shader reads would cost low levels a twentieth of their frame rate.
        if (status.copyDepth && !Quality.Current.HasReflections && !drawn.NeedsDepth) status.copyDepth = frame.ReadsDepth(status.cullingResults, DepthReach);
        // The window has no depth buffer for models.
        status.drawsOnScreen &= !status.cullingResults.NeedsDepth;

        frame.SetCamera(drawn);
        if (status.rendering3DScene) Run(PrePasses, ref status);
        SetupMatrices();
        SetupRenderTarget(status);
        if (status.rendering3DScene) Run(MainPasses, ref status);
        // Post-processing is applied once for each image, even if a camera draws more of the world after the interface.
        if (status.isLastWorldCamera) imageProfile = null;
        if (status.renderingSpecialCamera) Run(SpecalCameraPasses, ref status);
        if (status.renderingUI) Run(UIPasses, ref status);
        frame.RaiseAfterDraw(drawn);
    }

    /// <summary>Selects the post-processing profile and bloom: those of the camera that started the image, unless a later one has its own.</summary>
    private void ChoosePostProcessing(ref ContextStatus status)
    {
        var bloom = camera.GetComponent<BloomOptimized>();
        if (bloom is not { IsActiveAndEnabled: true }) bloom = null;
        if (status.isBaseCamera || PostProcessManager.instance.GetCameraPostProcess(camera, out _)) imageProfile = status.effectSetting;
        if (status.isBaseCamera || bloom) CameraBloom = bloom;
        status.effectSetting = imageProfile;
    }

    public void SetupMatrices()
    {
        context.SetCamera(camera);
        FrameConstants.Write(commandList);
        CommitCommandBuffer(commandList, isClear: true);
    }

    private void Run(List<ScriptablePass> passes, ref ContextStatus status)
    {
        for (int i = 0; i < passes.Count; i++) passes[i].SetupAndExcute(context, ref status);
    }

    // ---- Render targets --------------------------------------------------------------------------------------

    /// <summary>Starts a new image, or continues that of the previous camera, and clears it as the camera requires.</summary>
    public void SetupRenderTarget(in ContextStatus status)
    {
        if (background.IsStarted && !image.Contains(status)) MergeImages();
        if (status.drawsOnScreen && !background.IsStarted && (!status.isBaseCamera || !image.IsStarted))
        {
            ContinueOnScreen(status);
            return;
        }

        bool isFresh = status.isBaseCamera || !image.IsStarted;
        if (isFresh)
        {
            if (background.IsStarted) MergeImages();
            if (!image.IsStarted) StartBackground(status);
            else if (image.IsPartlyFilledBy(status)) (image, background) = (background, image);
            else ShowImage();
            image.Start(status, camera.TargetTexture);
        }
        else
        {
            image.SetEncoding(!status.rendering3DScene);
            if (LastScale != status.renderScale) image.Rescale(status.renderScale);
        }

        LastScale = status.renderScale;
        image.Bind(status, isFresh ? LoadAction.DontCare : LoadAction.Load);
        Clear(isFresh, status.cullingResults.Skyline > 0);
        CommitCommandBuffer(commandList, isClear: true);
        PublishEncoding();
        if (!isFresh && status.renderScale >= 1) DrawDelayed();
    }

    /// <summary>Creates a black background image for the whole window when the camera's viewport is smaller.</summary>
    /// <remarks>Without it, old frames would stay visible around the viewport, and later cameras would be limited to it.</remarks>
    private void StartBackground(in ContextStatus status)
    {
        if (status.renderToRt || status.pixelRect == Window) return;
        var whole = status with { pixelRect = Window, cameraIndex = status.cameraIndex + SharedCameraTarget.NamedSets - 1 };
        whole.targetDescriptor.Width = Math.Max(1, (int)(status.renderScale * Window.Width));
        whole.targetDescriptor.Height = Math.Max(1, (int)(status.renderScale * Window.Height));
        background.Start(whole, null);
        background.Bind(whole, LoadAction.DontCare);
        commandList.ClearTarget(depth: true, color: true, Color.Black);
    }

    /// <summary>
    /// Copies the image so far to the screen, and lets the last camera draw there directly. Without an image, it clears the screen.
    /// </summary>
    private void ContinueOnScreen(in ContextStatus status)
    {
        bool isFresh = !image.IsStarted;
        if (!isFresh) ShowImage();
        LastScale = status.renderScale;
        commandList.SetRenderTarget(RenderTarget.Camera);
        if (isFresh) commandList.ClearTarget(depth: false, color: true, camera.Clear == CameraClear.SolidColor ? camera.Background : Color.Clear);
        CommitCommandBuffer(commandList, isClear: true);
        ShaderGlobals.SetFloat(linearTarget, 0);
    }

    private void ShowImage()
    {
        image.CopyToOutput();
        if (delayed is null) return;
        commandList.SetRenderTarget(RenderTarget.Camera);
        CommitCommandBuffer(commandList, isClear: true);
        PublishEncoding();
        DrawDelayed();
    }

    /// <summary>Draws objects such as name plates over the image: if possible, after an image of low resolution has been scaled up.</summary>
    internal void DrawAtFullResolution(in ContextStatus status, in DrawSettings settings)
    {
        if (status is not { renderScale: < 1, isLastWorldCamera: true } || !HasSameViewportNext(status))
        {
            context.DrawRenderers(status.cullingResults, settings);
            return;
        }

        delayed = (camera, status.cullingResults, settings);
        commandList.SetGlobalTexture(depthTexture, depthTarget.Identifier);
        CommitCommandBuffer(commandList, isClear: true);
    }

    /// <summary>Returns whether the next camera on the screen has the same viewport; for the last camera, whether it fills the window.</summary>
    private bool HasSameViewportNext(in ContextStatus status) =>
        status.pixelRect == (status.cameraIndex + 1 < screenCameras ? cameras[status.cameraIndex + 1].PixelRect : Window);

    /// <summary>
    /// Draws the objects that <see cref="DrawAtFullResolution"/> has deferred. Their shaders test the depth texture, since the upscaled image has no
    /// depth.
    /// </summary>
    private void DrawDelayed()
    {
        if (delayed is not { } draw) return;
        delayed = null;
        context.SetCamera(draw.Camera);
        ShaderGlobals.SetKeyword(KeywordStrings.BehindWalls, true);
        context.DrawRenderers(draw.Seen, draw.Settings);
        ShaderGlobals.SetKeyword(KeywordStrings.BehindWalls, false);
        ShaderGlobals.SetTexture(depthTexture, null);
        context.SetCamera(camera);
    }

    /// <summary>Binds the camera's render targets again. Their content stays, unless it is to be cleared.</summary>
    public void ReSetRenderTarget(in ContextStatus status, bool clearDepth = false, bool clearColor = false)
    {
        image.Bind(status, LoadAction.Load);
        if (clearDepth || clearColor) commandList.ClearTarget(clearDepth, clearColor, Color.Clear);
        CommitCommandBuffer(commandList, isClear: true);
        PublishEncoding();
    }

    /// <summary>Redraws the whole image through a material; null copies it.</summary>
    public void FullScreenBlit(in ContextStatus status, Material? material, int pass)
    {
        image.Redraw(material, pass, image.Description.Format);
        ReSetRenderTarget(status);
    }

    /// <summary>Redraws the image through a material that converts linear light to display colours; null only copies it.</summary>
    internal void ConvertToDisplayColors(in ContextStatus status, Material? material, int pass)
    {
        image.ConvertToDisplayColors(material, pass);
        ReSetRenderTarget(status);
    }

    /// <summary>Schedules anti-aliasing for the copy of the image to the screen. Skips what was drawn over the scene, like name plates.</summary>
    internal void ScheduleAntiAliasing(Material material, int pass) => image.ScheduleAntiAliasing(material, pass);

    /// <summary>
    /// Sets the shader global for the encoding of the render target: 1 for linear light, 0 for display colours. Some shaders draw into both.
    /// </summary>
    private void PublishEncoding() => ShaderGlobals.SetFloat(linearTarget, image.IsEncoded ? 0 : 1);

    /// <summary>Clears the colours and the depth of the image, as far as the camera requires it.</summary>
    /// <param name="isFresh">Whether the image has just been started, so that its content is undefined.</param>
    /// <param name="isPartly">Whether the sky is drawn only above the skyline, so that pixels below it may stay uncovered.</param>
    private void Clear(bool isFresh, bool isPartly)
    {
        bool fills = camera.Clear == CameraClear.SolidColor;
        // A sky covers every pixel.
        bool clearsColor = fills || (isFresh && (isPartly || camera.Clear != CameraClear.Sky));
        bool clearsDepth = isFresh || camera.Clear != CameraClear.Nothing;
        var clearColor = !fills ? Color.Clear : image.IsEncoded ? camera.Background : camera.Background.ToLinear();
        if (clearsColor || clearsDepth) commandList.ClearTarget(clearsDepth, clearsColor, clearColor);
    }

    private void MergeImages()
    {
        image.CopyInto(background);
        (image, background) = (background, image);
    }

    // ---- End of the frame ------------------------------------------------------------------------------------

    /// <summary>
    /// Copies the image to the camera's output if that hasn't happened yet, and releases the render targets and the resources of the passes. Called
    /// after all cameras of the screen, and after each camera that renders into a texture.
    /// </summary>
    public void EndFrameRendering()
    {
        if (background.IsStarted) MergeImages();
        if (image.IsStarted) ShowImage();
        EndPasses(PrePasses);
        EndPasses(MainPasses);
        EndPasses(UIPasses);
        foreach (var target in tempTargets) target.ReleaseTemporaryRT(commandList);
        tempTargets.Clear();
        CommitCommandBuffer(commandList, isClear: true);
    }

    /// <summary>Releases the images and commands that a failed frame has left. After a complete frame there are none.</summary>
    internal void ReleaseFailedFrame()
    {
        commandList.Clear();
        delayed = null;
        if (image.IsStarted) image.Release();
        if (background.IsStarted) background.Release();
        CommitCommandBuffer(commandList, isClear: true);
        ShaderGlobals.SetFloat(linearTarget, 0);
    }

    private static void EndPasses(List<ScriptablePass> passes)
    {
        for (int i = 0; i < passes.Count; i++) passes[i].EndFrameRendering();
    }
}
