using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Smooths the edges of the finished picture.</summary>
public enum AntiAliasing
{
    None = 0,
    FXAA = 1,
}

/// <summary>How light that is too bright for a display becomes a colour. The numbers are stored.</summary>
public enum TonemapMode
{
    ACES = 0,
    Neutral = 1,
    None = 2,
}

/// <summary>Where lamps are worked out. The numbers are stored.</summary>
public enum LightRenderingMode
{
    Disabled = 0,
    PerPixel = 1,
    PerVertex = 2,
}

/// <summary>The settings of the game's pipeline, which make it when the render loop asks.</summary>
public class RVRenderPipelineAsset : PipelineDescription
{
    public bool isUseRVCustomPipeline = true;

    /// <summary>The pipeline that was made last.</summary>
    [Runtime] public RVRenderPipeline? currentActivePipeline;

    public bool supportsDynamicBatching = true;
    public bool lightsUseLinearIntensity = true;
    public TonemapMode tonemapMode = TonemapMode.None;
    public AntiAliasing aaSetting;

    // ---- Targets ---------------------------------------------------------------------------------------------

    public TextureFormat renderTargetFormat = TextureFormat.R11G11B10F;

    /// <summary>Kept for stored settings. Edges are smoothed by <see cref="aaSetting"/>: graded pictures have one sample a pixel, and so must their depth.</summary>
    public int msaaQuality = 1;
    public int depthBufferBits = 32;

    /// <summary>How the copied depth is kept.</summary>
    public TextureFormat defaultDepthTargetFormat = TextureFormat.R16F;
    public bool gammaSpaceUI = true;
    public bool forceReversedZBuffer;
    public bool colorGradingDontAffectParticleLayer = true;

    /// <summary>The share of the pixels that cameras draw which show the interface or fill a texture.</summary>
    public float renderScale = 1;

    /// <summary>The same for cameras that show only the world.</summary>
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

    /// <summary>The share of the shadow distance that the first cascade takes.</summary>
    public float MainLightShadowDistance = 0.15f;

    // ---- The picture -----------------------------------------------------------------------------------------

    /// <summary>The size of the copied colours, as a share of the picture's.</summary>
    public float OpaqueTextureDawnSample = 0.5f;

    /// <summary>What is done to the pictures of cameras that don't say otherwise.</summary>
    public RVPipelineEffectProfile? effectSetting;
    public bool UseSrpBatcher = true;
    public bool EnablePreZ;
    public bool debugOverDrawEnable;

    /// <summary>What things wear that have no shader of their own.</summary>
    public Shader? defaultShader => Shader.Find("RV/Standard/SimplePBR");

    protected override RenderPipeline CreatePipeline() => currentActivePipeline = new RVRenderPipeline();
}

/// <summary>The name under which stored settings may call the pipeline's.</summary>
public class ForwardRendererPipeAsset : RVRenderPipelineAsset;
