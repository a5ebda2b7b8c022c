using Engine.Graphics;

namespace CustomPipeline;

/// <summary>The method for ambient occlusion. The numbers are stored.</summary>
public enum SSAOType
{
    Disabled = 0,
    SampleKernel = 1,
    HBAO = 2,
}

/// <summary>The post-processing profile of a camera: bloom, colour grading, and effects that read the depth.</summary>
public class RVPipelineEffectProfile : DataAsset
{
    // ---- Bloom -----------------------------------------------------------------------------------------------

    public bool bloomEnable = true;

    /// <summary>The brightness above which areas have bloom, as in a colour picker (sRGB).</summary>
    public float bloomThreshold = 0.9f;
    public float bloomIntensity = 1;

    /// <summary>The weights of the blur levels from the second on, finest first. Each also affects the coarser levels, made from that one.</summary>
    public Vector4 bloomWeights = Vector4.One;

    /// <summary>The size of each blur level relative to the previous one, from the second on: between 99 % (at 0) and 50 % (at 1).</summary>
    public Vector4 bloomScale;
    public float bloomScatter = 1;
    public Color bloomTint = Color.White;

    // ---- Distortion, such as heat haze -----------------------------------------------------------------------

    public bool distortionEnable = true;
    public bool distortionInView = true;
    public float distortStrength = 0.01f;

    // ---- Sun shafts (god rays): only stored, the client does not draw them -----------------------------------

    public bool sunShaftEnable = true;
    public float sunShaftIntensity = 0.5f;
    public float sunShaftSampleStep = 20;
    public int sunShaftDownSample = 2;
    public Color sunShaftColor = Color.White;

    // ---- Ambient occlusion -----------------------------------------------------------------------------------

    public SSAOType ssaoType;
    public bool ssaoOnlyShowAO;
    public int ssaoBlurRadius = 2;
    public Texture? ssaoNosie;
    public float ssaoSampleKernelRadius = 0.16f;
    public int ssaoSampleKernelCount = 64;
    public int ssaoDownSample;
    public float hbaoRadius = 0.5f;
    public int hbaoMaxRadiusPixels = 128;
    public int hbaoDownSample;
    public float hbaoBias;
    public float hbaoIntensity = 1;

    // ---- Cloud shadows ---------------------------------------------------------------------------------------

    public bool cloudShadowEnable;
    public Texture? cloudShadowTex;
    public Vector2 cloudShadowUVSpeed;
    public Vector2 cloudShadowUVTiling;
    public float cloudShadowIntensity = 1;
    public int cloudShadowDownSample;
    public Color cloudShadowColor = Color.Black;

    // ---- Colour grading --------------------------------------------------------------------------------------

    /// <summary>The exposure in stops: each step of 1 doubles the brightness.</summary>
    public float exposure;
    public Vector4 lift;
    public bool useLift;
    public Vector4 gamma;
    public bool useGamma;
    public Vector4 gain;
    public bool useGain;
    public Vector4 offset;
    public bool useOffset;
    public ColorCurves colorCurves = new();

    // ---- Grass, and screen-space reflections (SSR) on water ----------------------------------------------------

    public bool isGrassOpen = true;
    public bool planeSSREnable;
    public ComputeProgram? pssrComputeShader;
    public float planeHeightOfPSSR;
    public Color bgColorOfPSSR = Color.Black;
    public bool fixZFight = true;
}

/// <summary>An alias of <see cref="RVPipelineEffectProfile"/> in stored settings.</summary>
public class PostProcessingAsset : RVPipelineEffectProfile;
