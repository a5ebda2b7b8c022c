using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>The state of the camera that is being rendered, for all passes.</summary>
public struct ContextStatus
{
    /// <summary>The camera's index in <see cref="ScriptableRender.cameras"/>.</summary>
    public int cameraIndex;
    public bool needReBuildLut;

    /// <summary>Whether the camera starts a new image: the first on the screen, and all that clear the colours or render into a texture.</summary>
    public bool isBaseCamera;
    public bool rendering3DScene;
    public bool renderingUI;
    public bool renderingSpecialCamera;
    public bool copyColorRt;
    public bool copyDepth;
    public bool enableShadowMap;
    public bool renderToRt;
    public float renderScale;
    public Rect pixelRect;
    public int mainLightIndex;
    public int additionalLightsCount;
    public Matrix4x4 viewMatrix;
    public Matrix4x4 projectionMatrix;
    public CullingResults cullingResults;
    public RVPipelineEffectProfile? effectSetting;
    public CullingParameters cullingParameters;
    public RenderTextureDescription targetDescriptor;
    public RenderTarget bloomRTId;

    /// <summary>Whether a distortion effect is in view and enabled in the profile.</summary>
    internal bool hasDistortion;
    public RenderTarget sunShaftRtId;

    /// <summary>
    /// Whether this is the last camera that draws the world into a shared image, or the last before the interface. Post-processing follows it.
    /// </summary>
    internal bool isLastWorldCamera;

    /// <summary>Whether the camera renders into a texture to which the colour grading of its own profile is applied, but no bloom.</summary>
    internal bool gradesTexture;

    /// <summary>Whether the camera draws directly on the screen: in software rendering, if it is the last and draws only the interface.</summary>
    internal bool drawsOnScreen;
}
