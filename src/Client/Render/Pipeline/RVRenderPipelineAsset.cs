using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>The anti-aliasing of the finished image.</summary>
public enum AntiAliasing
{
    None = 0,
    FXAA = 1,
}

/// <summary>Tone mapping: how brightness beyond white is mapped to the colours of a display. The numbers are stored.</summary>
public enum TonemapMode
{
    ACES = 0,
    Neutral = 1,
    None = 2,
}

/// <summary>Whether additional lights are computed per pixel or per vertex. The numbers are stored.</summary>
public enum LightRenderingMode
{
    Disabled = 0,
    PerPixel = 1,
    PerVertex = 2,
}

/// <summary>The settings of the game's render pipeline. Creates the pipeline when the render loop needs it.</summary>
public class RVRenderPipelineAsset : PipelineDescription
{
    public bool isUseRVCustomPipeline = true;

    /// <summary>The most recently created pipeline.</summary>
    [Runtime] public RVRenderPipeline? currentActivePipeline;

    public bool supportsDynamicBatching = true;
    public bool lightsUseLinearIntensity = true;
    public TonemapMode tonemapMode = TonemapMode.None;
    public AntiAliasing aaSetting;

    // ---- Render targets --------------------------------------------------------------------------------------

    public TextureFormat renderTargetFormat = TextureFormat.R11G11B10F;

    /// <summary>Has no effect; kept for stored settings. <see cref="aaSetting"/> selects the anti-aliasing.</summary>
    public int msaaQuality = 1;
    public int depthBufferBits = 32;

    /// <summary>The preferred format of the depth copy. Software rendering ignores it.</summary>
    public TextureFormat defaultDepthTargetFormat = TextureFormat.R16F;
    public bool gammaSpaceUI = true;
    public bool forceReversedZBuffer;
    public bool colorGradingDontAffectParticleLayer = true;

    /// <summary>The render scale, for width and height, of cameras that show the interface or render into a texture.</summary>
    public float renderScale = 1;

    /// <summary>The render scale of cameras that show only the world, multiplied by the scale and the supersampling of the quality level.</summary>
    public float renderSceneScale = 1;

    // ---- Lights and shadows ----------------------------------------------------------------------------------

    public int CharacterShadowReslution = 1024;
    public int MainLightShadowReslution = 4096;
    public LightRenderingMode additionalLightsRenderingMode = LightRenderingMode.PerPixel;
    public int additionalLightsPerObjectLimit = 4;
    public bool lightFalloffSRP = true;
    public bool mainLightShadowEnable = true;
    public bool softShadow = true;
    public int shadowmapBufferBits = 16;
    public int cascadesCount = 1;
    public float shadowDepthBias;
    public float shadowNormalBias;
    public float shadowDistance = 60;

    /// <summary>
    /// The end of the first of several shadow cascades, as a fraction of the shadow distance. If the hero has a separate shadow tile, the square root
    /// of this value is used instead, so the cascade ends farther away.
    /// </summary>
    public float MainLightShadowDistance = 0.15f;

    // ---- Image -----------------------------------------------------------------------------------------------

    /// <summary>Width and height of the colour copy and of reflections on water, as a fraction of the image's.</summary>
    public float OpaqueTextureDawnSample = 0.5f;

    /// <summary>The default post-processing profile. A <see cref="CameraPostProcess"/> on the camera replaces it.</summary>
    public RVPipelineEffectProfile? effectSetting;
    public bool UseSrpBatcher = true;
    public bool EnablePreZ;
    public bool debugOverDrawEnable;

    /// <summary>The default shader for materials. The client itself doesn't use it.</summary>
    public Shader? defaultShader => Shader.Find("RV/Standard/SimplePBR");

    protected override RenderPipeline CreatePipeline() => currentActivePipeline = new RVRenderPipeline();
}

/// <summary>An alias of <see cref="RVRenderPipelineAsset"/> in stored settings.</summary>
public class ForwardRendererPipeAsset : RVRenderPipelineAsset;
