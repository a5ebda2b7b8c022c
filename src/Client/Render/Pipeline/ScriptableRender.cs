using Engine.Graphics;
using Engine.Rendering;
using KX.Game;

namespace CustomPipeline;

/// <summary>Draws one camera after the other: what each sees, its passes in their order, and the targets they share.</summary>
public sealed class ScriptableRender : IDisposable
{
    /// <summary>How near something has to be for its reading of the depth to show.</summary>
    private const float DepthReach = 60;

    private static readonly PropertyId linearTarget = "_LinearTarget";
    private static readonly PropertyId depthTexture = KeywordStrings.CameraDepthTexture;

    public List<ScriptablePass> PrePasses { get; } = [];

    public List<ScriptablePass> MainPasses { get; } = new(17);

    public List<ScriptablePass> UIPasses { get; } = [];

    public List<ScriptablePass> SpecalCameraPasses { get; } = [];

    /// <summary>Targets that passes want released at the end of the frame.</summary>
    public static HashSet<RenderTargetHandle> tempTargets { get; } = [];

    private readonly CommandBuffer commandList = CommandBufferPool.Get(KeywordStrings.RVRenderer);
    private SharedCameraTarget picture;

    /// <summary>The picture behind a smaller one, which is put into it when that is done.</summary>
    private SharedCameraTarget behind;
    private RVPipelineEffectProfile? pictureProfile;
    private (Camera Camera, CullingResults Seen, DrawSettings Settings)? waiting;

    public ScriptableRender()
    {
        (picture, behind) = (new SharedCameraTarget(commandList), new SharedCameraTarget(commandList));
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

    /// <summary>Which of the visible lights is the main one.</summary>
    public int mainLightIndex { get; set; }

    /// <summary>The render scale of the camera before.</summary>
    public float LastScale { get; private set; } = 1;

    /// <summary>What the camera's picture is drawn into.</summary>
    public RenderTargetHandle colorTarget => picture.Colors[0];

    public RenderTargetHandle depthTarget => picture.Depth;

    private static Rect Window => new(0, 0, Screen.Width, Screen.Height);

    internal RenderTextureDescription PictureDescription => picture.Description;

    /// <summary>Whether a camera draws all over the picture, and not into a part of it.</summary>
    internal bool FillsPicture(in ContextStatus status) => picture.IsFilledBy(status);

    /// <summary>How the player wants the picture to glow.</summary>
    internal BloomOptimized? PictureGlow { get; private set; }

    /// <summary>Those of the main light.</summary>
    internal CascadedShadowMap Shadows { get; } = new();

    internal void Begin(RenderContext frame, IReadOnlyList<Camera> all) => (context, cameras) = (frame, all);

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
        ChooseLook(ref status);
        float distance = MathF.Min(SceneLook.ShadowDistance, Quality.Current.ShadowDistance) * drawn.ShadowReach;
        status.cullingParameters.ShadowDistance = Math.Clamp(distance, 0, drawn.Far);
        status.cullingParameters.LandShadowDistance = Math.Clamp(SceneLook.ShadowDistance, 0, drawn.Far);
        status.cullingResults = frame.Cull(status.cullingParameters);
        // A copy for nobody would cost low levels a twentieth of their pictures.
        if (status.copyDepth && !Quality.Current.HasMirrors && drawn.DepthPictures == DepthPictures.None) status.copyDepth = frame.ReadsDepth(status.cullingResults, DepthReach);
        // The window has no depth for models.
        status.drawsOnScreen &= !status.cullingResults.NeedsDepth;

        frame.SetCamera(drawn);
        if (status.rendering3DScene) Run(PrePasses, ref status);
        SetupMatrices();
        SetupRenderTarget(status);
        if (status.rendering3DScene) Run(MainPasses, ref status);
        if (status.renderingSpecialCamera) Run(SpecalCameraPasses, ref status);
        if (status.renderingUI) Run(UIPasses, ref status);
        frame.RaiseAfterDraw(drawn);
    }

    /// <summary>A picture looks as the camera wants it that began it, unless a later one brings its own profile or glow.</summary>
    private void ChooseLook(ref ContextStatus status)
    {
        var glow = camera.GetComponent<BloomOptimized>();
        if (glow is not { IsActiveAndEnabled: true }) glow = null;
        if (status.isBaseCamera || PostProcessManager.instance.GetCameraPostProcess(camera, out _)) pictureProfile = status.effectSetting;
        if (status.isBaseCamera || glow) PictureGlow = glow;
        status.effectSetting = pictureProfile;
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

    // ---- Its targets -----------------------------------------------------------------------------------------

    /// <summary>Starts a new picture, or takes up the last one where it was left, and makes it as empty as the camera wants it.</summary>
    public void SetupRenderTarget(in ContextStatus status)
    {
        if (behind.IsStarted && !picture.Holds(status)) JoinPictures();
        if (status.drawsOnScreen && !behind.IsStarted && (!status.isBaseCamera || !picture.IsStarted))
        {
            GoOnOnScreen(status);
            return;
        }

        bool isFresh = status.isBaseCamera || !picture.IsStarted;
        if (isFresh)
        {
            if (behind.IsStarted) JoinPictures();
            if (!picture.IsStarted) StartBehind(status);
            else if (picture.Surrounds(status)) (picture, behind) = (behind, picture);
            else ShowPicture();
            picture.Start(status, camera.TargetTexture);
        }
        else
        {
            picture.Encode(!status.rendering3DScene);
            if (LastScale != status.renderScale) picture.Rescale(status.renderScale);
        }

        LastScale = status.renderScale;
        picture.Bind(status, isFresh ? LoadAction.DontCare : LoadAction.Load);
        Clear(isFresh, status.cullingResults.Skyline > 0);
        CommitCommandBuffer(commandList, isClear: true);
        TellTarget();
        if (!isFresh && status.renderScale >= 1) DrawWaiting();
    }

    /// <summary>Starts a black picture of the whole window behind a camera whose viewport is smaller. Otherwise old frames would stay around it, and a later camera would have no more room than that one.</summary>
    private void StartBehind(in ContextStatus status)
    {
        if (status.renderToRt || status.pixelRect == Window) return;
        var whole = status with { pixelRect = Window, cameraIndex = status.cameraIndex + SharedCameraTarget.NamedSets - 1 };
        whole.targetDescriptor.Width = Math.Max(1, (int)(status.renderScale * Window.Width));
        whole.targetDescriptor.Height = Math.Max(1, (int)(status.renderScale * Window.Height));
        behind.Start(whole, null);
        behind.Bind(whole, LoadAction.DontCare);
        commandList.ClearTarget(depth: true, color: true, Color.Black);
    }

    /// <summary>Shows what there is of the picture, and has the last camera draw right over it. The only one draws on nothing.</summary>
    private void GoOnOnScreen(in ContextStatus status)
    {
        bool isFresh = !picture.IsStarted;
        if (!isFresh) ShowPicture();
        LastScale = status.renderScale;
        commandList.SetRenderTarget(RenderTarget.Camera);
        if (isFresh) commandList.ClearTarget(depth: false, color: true, camera.Clear == CameraClear.SolidColor ? camera.Background : Color.Clear);
        CommitCommandBuffer(commandList, isClear: true);
        ShaderGlobals.SetFloat(linearTarget, 0);
    }

    private void ShowPicture()
    {
        picture.Show();
        if (waiting is null) return;
        commandList.SetRenderTarget(RenderTarget.Camera);
        CommitCommandBuffer(commandList, isClear: true);
        TellTarget();
        DrawWaiting();
    }

    /// <summary>Draws something over the finished picture: in few pixels nobody could read it, so it waits until there are as many as in the window.</summary>
    internal void DrawSharply(in ContextStatus status, in DrawSettings settings)
    {
        if (status is not { renderScale: < 1, completesPicture: true } || !GoesOnAsWide(status))
        {
            context.DrawRenderers(status.cullingResults, settings);
            return;
        }

        waiting = (camera, status.cullingResults, settings);
        commandList.SetGlobalTexture(depthTexture, depthTarget.Identifier);
        CommitCommandBuffer(commandList, isClear: true);
    }

    /// <summary>Whether the next camera of the window, if there is one, fills as much of it.</summary>
    private bool GoesOnAsWide(in ContextStatus status)
    {
        for (int i = status.cameraIndex + 1; i < cameras.Count; i++)
            if (!cameras[i].TargetTexture) return cameras[i].PixelRect == status.pixelRect;
        return status.pixelRect == Window;
    }

    /// <summary>The depth has stayed small: shaders look it up.</summary>
    private void DrawWaiting()
    {
        if (waiting is not { } held) return;
        waiting = null;
        context.SetCamera(held.Camera);
        ShaderGlobals.SetKeyword(KeywordStrings.BehindWalls, true);
        context.DrawRenderers(held.Seen, held.Settings);
        ShaderGlobals.SetKeyword(KeywordStrings.BehindWalls, false);
        ShaderGlobals.SetTexture(depthTexture, null);
        context.SetCamera(camera);
    }

    /// <summary>Draws on into the camera's targets.</summary>
    public void ReSetRenderTarget(in ContextStatus status, bool clearDepth = false, bool clearColor = false)
    {
        picture.Bind(status, LoadAction.Load);
        if (clearDepth || clearColor) commandList.ClearTarget(clearDepth, clearColor, Color.Clear);
        CommitCommandBuffer(commandList, isClear: true);
        TellTarget();
    }

    /// <summary>Sends the whole picture through a material.</summary>
    public void FullScreenBlit(in ContextStatus status, Material? material, int pass)
    {
        picture.Redraw(material, pass, picture.Description.Format);
        ReSetRenderTarget(status);
    }

    /// <summary>Sends the picture through a material that turns its amounts of light into what displays show.</summary>
    internal void FinishPicture(in ContextStatus status, Material? material, int pass)
    {
        picture.Finish(material, pass);
        ReSetRenderTarget(status);
    }

    /// <summary>Has the last of all passes over the finished picture smooth its edges. What is drawn over it until then stays sharp.</summary>
    internal void SmoothPicture(Material material, int pass) => picture.SmoothLater(material, pass);

    /// <summary>Shaders that draw both into worlds and over them ask what the target holds.</summary>
    private void TellTarget() => ShaderGlobals.SetFloat(linearTarget, picture.IsEncoded ? 0 : 1);

    /// <param name="isPartly">Whether the sky is drawn only above the land. From below the ground one sees neither where that ends.</param>
    private void Clear(bool isFresh, bool isPartly)
    {
        bool fills = camera.Clear == CameraClear.SolidColor;
        // A sky covers every pixel by itself.
        bool clearsColor = fills || (isFresh && (isPartly || camera.Clear != CameraClear.Sky));
        bool clearsDepth = isFresh || camera.Clear != CameraClear.Nothing;
        var background = !fills ? Color.Clear : picture.IsEncoded ? camera.Background : camera.Background.ToLinear();
        if (clearsColor || clearsDepth) commandList.ClearTarget(clearsDepth, clearsColor, background);
    }

    private void JoinPictures()
    {
        picture.ShowIn(behind);
        (picture, behind) = (behind, picture);
    }

    // ---- The end ---------------------------------------------------------------------------------------------

    /// <summary>Shows the last picture, and lets all passes and targets go.</summary>
    public void EndFrameRendering()
    {
        if (behind.IsStarted) JoinPictures();
        if (picture.IsStarted) ShowPicture();
        EndPasses(PrePasses);
        EndPasses(MainPasses);
        EndPasses(UIPasses);
        foreach (var target in tempTargets) target.ReleaseTemporaryRT(commandList);
        tempTargets.Clear();
        CommitCommandBuffer(commandList, isClear: true);
    }

    /// <summary>Releases what a frame left behind that failed half way.</summary>
    internal void Abandon()
    {
        commandList.Clear();
        waiting = null;
        if (picture.IsStarted) picture.Release();
        if (behind.IsStarted) behind.Release();
        CommitCommandBuffer(commandList, isClear: true);
        ShaderGlobals.SetFloat(linearTarget, 0);
    }

    private static void EndPasses(List<ScriptablePass> passes)
    {
        for (int i = 0; i < passes.Count; i++) passes[i].EndFrameRendering();
    }
}
