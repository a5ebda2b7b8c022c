using Engine.Graphics;

namespace CustomPipeline;

/// <summary>How corners are darkened. The numbers are stored.</summary>
public enum SSAOType
{
    Disabled = 0,
    SampleKernel = 1,
    HBAO = 2,
}

/// <summary>What is done to a camera's picture once the world is drawn: glow, colours, and effects that read the depth.</summary>
public class RVPipelineEffectProfile : DataAsset
{
    // ---- Glow ------------------------------------------------------------------------------------------------

    public bool bloomEnable = true;

    /// <summary>What is brighter glows, given as people pick it.</summary>
    public float bloomThreshold = 0.9f;
    public float bloomIntensity = 1;

    /// <summary>How much each level adds, the finest first.</summary>
    public Vector4 bloomWeights = Vector4.One;

    /// <summary>How much smaller each level is than the one before: 0 hardly, 1 by half.</summary>
    public Vector4 bloomScale;
    public float bloomScatter = 1;
    public Color bloomTint = Color.White;

    // ---- Shimmering air --------------------------------------------------------------------------------------

    public bool distortionEnable = true;
    public bool distortionInView = true;
    public float distortStrength = 0.01f;

    // ---- Rays of the sun -------------------------------------------------------------------------------------

    public bool sunShaftEnable = true;
    public float sunShaftIntensity = 0.5f;
    public float sunShaftSampleStep = 20;
    public int sunShaftDownSample = 2;
    public Color sunShaftColor = Color.White;

    // ---- Dark corners ----------------------------------------------------------------------------------------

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

    // ---- Shadows of clouds -----------------------------------------------------------------------------------

    public bool cloudShadowEnable;
    public Texture? cloudShadowTex;
    public Vector2 cloudShadowUVSpeed;
    public Vector2 cloudShadowUVTiling;
    public float cloudShadowIntensity = 1;
    public int cloudShadowDownSample;
    public Color cloudShadowColor = Color.Black;

    // ---- Colours ---------------------------------------------------------------------------------------------

    /// <summary>Twice as bright with each step.</summary>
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

    // ---- Grass, and water that mirrors what is on the screen ---------------------------------------------------

    public bool isGrassOpen = true;
    public bool planeSSREnable;
    public ComputeProgram? pssrComputeShader;
    public float planeHeightOfPSSR;
    public Color bgColorOfPSSR = Color.Black;
    public bool fixZFight = true;
}

/// <summary>The name under which stored settings may call a profile.</summary>
public class PostProcessingAsset : RVPipelineEffectProfile;
