using Engine.Graphics;
using Engine.Rendering;
using KX.Const;
using KX.Utility;

namespace CustomPipeline;

/// <summary>A callback that can change how a camera is rendered, before its passes run.</summary>
public delegate void ContextStatusChange(ref ContextStatus status, Camera camera);

/// <summary>The game's render pipeline: renders the cameras of the screen into shared images, then those that render into textures.</summary>
public sealed class RVRenderPipeline : RenderPipeline
{
    /// <summary>The cameras of this frame in the order of rendering: first those of the screen, then those that render into textures.</summary>
    private readonly List<Camera> ordered = [];

    /// <summary>The number of cameras of the screen.</summary>
    private int screenCameras;

    private bool isDrawing;

    public RVRenderPipeline()
    {
        asset = RenderLoop.Description as RVRenderPipelineAsset;
        if (!asset)
        {
            GameLog.LogError("Error! No RenderPipelineAsset Find,Pipeline Creation failed!");
            return;
        }

        ChooseFormats(asset!);
        renderer = new ScriptableRender();
        OnCreateRenderPipeline?.Invoke();
    }

    /// <summary>The settings of the current pipeline.</summary>
    public static RVRenderPipelineAsset? asset { get; private set; }

    public static Action? OnCreateRenderPipeline { get; set; }

    public static ContextStatusChange? OnCreateContexCallBack { get; set; }

    public ScriptableRender? renderer { get; private set; }

    /// <summary>
    /// Whether FXAA is applied to finished images: when it is configured, and when a quality level with anti-aliasing is rendered in software.
    /// </summary>
    internal static bool UsesFxaa => asset!.aaSetting == AntiAliasing.FXAA || (GraphicsDevice.IsSoftware && Quality.Current.AntiAliasing > 1);

    protected override void Render(RenderContext context, IReadOnlyList<Camera> cameras)
    {
        if (renderer is null || !asset) return;
        if (isDrawing)
        {
            GameLog.LogError($"{cameras[0]} can't be rendered while other cameras are being rendered. Call Render earlier: in OnBeforeCull or OnFrame.");
            return;
        }

        isDrawing = true;
        Order(cameras);
        renderer.Begin(context, ordered, screenCameras);
        FrameConstants.Update();
        try
        {
            for (int i = 0; i < ordered.Count; i++)
            {
                RenderCamera(context, i);
                if (i >= screenCameras - 1) renderer.EndFrameRendering();
            }
        }
        finally
        {
            isDrawing = false;
            ordered.Clear();
            renderer.ReleaseFailedFrame();
            context.Submit();
        }
    }

    protected override void Dispose(bool disposing)
    {
        base.Dispose(disposing);
        renderer?.Dispose();
        renderer = null;
    }

    private void Order(IReadOnlyList<Camera> cameras)
    {
        for (int i = 0; i < cameras.Count; i++)
            if (!cameras[i].TargetTexture) ordered.Add(cameras[i]);
        screenCameras = ordered.Count;
        for (int i = 0; i < cameras.Count; i++)
            if (cameras[i].TargetTexture) ordered.Add(cameras[i]);
    }

    // ---- One camera ------------------------------------------------------------------------------------------

    private void RenderCamera(RenderContext context, int index)
    {
        using var region = Profiler.Region("Camera");
        var status = Describe(index);
        OnCreateContexCallBack?.Invoke(ref status, ordered[index]);
        PerCameraConstants.Update(ordered[index], status);
        renderer!.RenderingSingleCamera(ordered[index], context, ref status);
    }

    private ContextStatus Describe(int index)
    {
        var camera = ordered[index];
        bool hasOwn = PostProcessManager.instance.GetCameraPostProcess(camera, out var own);
        uint layers = camera.CullingMask.Bits;
        bool onScreen = index < screenCameras;
        bool showsUI = (layers & KeywordIds.uiLayer) != 0;
        float scale = onScreen && !showsUI ? asset!.renderSceneScale * Quality.Current.SceneScale * Supersampling : asset!.renderScale;
        scale = scale > 0 ? scale : 1;
        var area = camera.PixelRect;
        return new ContextStatus
        {
            cameraIndex = index,
            needReBuildLut = true,
            isBaseCamera = StartsImage(index),
            rendering3DScene = ShowsWorld(camera),
            renderingUI = showsUI,
            copyColorRt = hasOwn && own!.needColorCopy && Quality.Current.HasReflections,
            copyDepth = (hasOwn && own!.needDepth) || camera.NeedsDepth,
            enableShadowMap = !hasOwn || !own!.disableShadowMap,
            renderToRt = !onScreen,
            renderScale = scale,
            pixelRect = area,
            viewMatrix = camera.ViewMatrix,
            projectionMatrix = camera.ProjectionMatrix,
            cullingParameters = new CullingParameters(camera)
            {
                MaxLights = LightConstants.MaxLights,
                HidingBegin = MathF.Max(camera.Near, HeroVisibilityMask.EndDistance(camera)),
                Followed = HeroVisibilityMask.FindHeroFor(camera),
                FollowedLayers = LayerMask.Of(LayerDefine.LAYER_MAIN_PLAYER),
            },
            effectSetting = hasOwn ? own!.profile.OrNull() : asset.effectSetting.OrNull(),
            targetDescriptor = CoreUtils.CreateRenderTextureDescriptor((int)(scale * area.Width), (int)(scale * area.Height), 0, samples: 1, sRGB: false),
            drawsOnScreen = GraphicsDevice.IsSoftware && onScreen && !ShowsWorld(camera) && area == new Rect(0, 0, Screen.Width, Screen.Height) && index == screenCameras - 1,
            isLastWorldCamera = onScreen && ShowsWorld(camera) && !(index + 1 < screenCameras && ShowsWorld(ordered[index + 1]) && !StartsImage(index + 1)),
            gradesTexture = !onScreen && hasOwn && own!.profile && CoreUtils.uberMat && CoreUtils.lutBuilderMat,
        };
    }

    /// <summary>The supersampling factor for width and height at the current quality level; always 1 in software rendering.</summary>
    private static float Supersampling => GraphicsDevice.IsSoftware ? 1 : MathF.Sqrt(Quality.Current.AntiAliasing);

    private static bool ShowsWorld(Camera camera) => (camera.CullingMask.Bits & KeywordIds.exceptUILayer) != 0;

    private bool StartsImage(int index) => index == 0 || index >= screenCameras || ordered[index].Clear is CameraClear.Sky or CameraClear.SolidColor;

    // ---- Formats that the device supports --------------------------------------------------------------------

    private static void ChooseFormats(RVRenderPipelineAsset asset)
    {
        // Software rendering uses full floats: packing them for every pixel would take longer than the additional memory access.
        CoreUtils.colorFormat = GraphicsDevice.IsSoftware ? TextureFormat.Rgba32F : FirstSupported(asset.renderTargetFormat, TextureFormat.R11G11B10F);
        // Software rendering copies the depth buffer as it is, in a tenth of the time that a shader needs.
        CoreUtils.depthFormat = GraphicsDevice.IsSoftware ? TextureFormat.Depth : FirstSupported(asset.defaultDepthTargetFormat, TextureFormat.R16, TextureFormat.R16F, TextureFormat.R32F, TextureFormat.R11G11B10F);
        CoreUtils.shadowFormat = FirstSupported(TextureFormat.ShadowMap, TextureFormat.Depth, CoreUtils.depthFormat);
        if (!CoreUtils.SupportsRenderTextureFormat(TextureFormat.Depth)) GameLog.LogError("This pipeline is NOT supported in Current Platform!");
    }

    private static TextureFormat FirstSupported(params ReadOnlySpan<TextureFormat> formats)
    {
        foreach (var format in formats)
            if (CoreUtils.SupportsRenderTextureFormat(format)) return format;
        return formats[^1];
    }
}
