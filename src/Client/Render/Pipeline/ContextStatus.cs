using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>What the passes need to know of the camera that is drawn.</summary>
public struct ContextStatus
{
    /// <summary>The camera's place in the order of drawing.</summary>
    public int cameraIndex;
    public bool needReBuildLut;

    /// <summary>Starts a picture of its own rather than drawing on in the last one.</summary>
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

    /// <summary>Somewhere in view the air shimmers.</summary>
    internal bool hasDistortion;
    public RenderTarget sunShaftRtId;

    /// <summary>No other camera draws the world into this picture, so that it can be graded: once, however many cameras share it.</summary>
    internal bool completesPicture;

    /// <summary>The picture is for a texture, and its camera brings colours of its own.</summary>
    internal bool gradesTexture;

    /// <summary>The last camera adds the interface, and nobody will ask for the picture again. Without a graphics card it saves a copy of it, and a wait.</summary>
    internal bool drawsOnScreen;
}
