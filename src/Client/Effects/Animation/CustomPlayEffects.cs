using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using KX.Game;

namespace Framework;

/// <summary>How a renderer is oriented towards the camera.</summary>
public enum RendererMode
{
    Mesh = 0,
    Billboard = 1,

    /// <summary>Stays parallel to its parent's forward direction, and turns around that axis towards the camera.</summary>
    StretchedBillboard = 2,
}

/// <summary>Animates shader properties of one renderer over time, without changing its material.</summary>
/// <remarks>The timeline and its delay pause while no camera sees the renderer.</remarks>
public class CustomPlayEffects : WaitAgaindUpdate
{
    /// <summary>The animated renderer; by default that of its own object.</summary>
    public Renderer? mRenderer;
    public int m_SortingOrder;
    public RendererMode m_RendererMode;

    /// <summary>The roll of a billboard, in degrees.</summary>
    public float billboardRotation;

    /// <summary>Whether a billboard turns to the camera of its canvas, instead of to the main camera.</summary>
    public bool isUI;

    /// <summary>
    /// The layers that a camera must render so that an <see cref="isUI"/> billboard without a canvas turns to it; 0 for the billboard's own layer.
    /// Not used if there is only one camera.
    /// </summary>
    public LayerMask uiLayerMask;

    public List<CustomPlayEffectsMaterialFloat> allFloat = [];
    public List<CustomPlayEffectsMaterialRange> allRange = [];
    public List<CustomPlayEffectsMaterialVector> allVector = [];
    public List<CustomPlayEffectsMaterialColor> allColor = [];
    public List<CustomPlayEffectsMaterialTexture> allTexture = [];

    private CustomPlayEffectsMateriaItem[] allItem = [];
    private Camera? camera;
    private bool isStart;

    public RendererMode rendererMode => m_RendererMode;

    public MaterialBlock PropertyBlock { get; } = new();

    public override void OnStart()
    {
        if (isStart) return;
        isStart = true;
        FindRenderer();
        if (mRenderer) mRenderer.SortingOrder = m_SortingOrder;
        CustomPlayEffectsMateriaItem[] all = [.. allFloat, .. allRange, .. allVector, .. allColor, .. allTexture];
        allItem = [.. all.Where(static item => item.isOpen)];
        AgainPlay();
    }

    public override void AgainPlay()
    {
        base.AgainPlay();
        FindRenderer();
        if (m_Delay <= 0)
        {
            Show(true);
            funcEnum = FuncEnum.UpdateRun;
        }

        foreach (var item in allItem) item.Start();
        OnUpdate(0);
    }

    public override void Wait() => Show(false);

    public override void EndWait()
    {
        base.EndWait();
        Show(true);
    }

    public override void Run()
    {
        TurnToCamera();
        PropertyBlock.Clear();
        foreach (var item in allItem) item.SetValue(PropertyBlock, ShareOfRun, ShareOfAll);
        if (mRenderer) mRenderer.SetBlock(PropertyBlock);
    }

    public override void End()
    {
        base.End();
        Show(false);
    }

    /// <summary>Restarts the timeline's current phase. Called when the <see cref="CustomPlayTransform"/> that rolls the billboard stops.</summary>
    public void NowDisable()
    {
        SetTimeZero();
        func(0);
    }

    public Camera? GetCamera()
    {
        if (camera) return camera;
        if (isUI && GetComponentInParent<Canvas>() is { Camera: { } shows }) return shows;
        return camera = (isUI ? FindUICamera() : null) ?? Camera.Main.OrNull() ?? Camera.All.MaxBy(static camera => camera.Depth);
    }

    protected override void OnEnable()
    {
        if (isStart) AgainPlay();
        else OnStart();
    }

    /// <summary>Advances the timeline, if a camera sees the renderer. Runs late in the frame, when the camera has moved.</summary>
    protected override void OnLateFrame()
    {
        if (mRenderer && mRenderer.IsVisible) OnUpdate(Time.DeltaTime);
    }

    protected override void OnDisable()
    {
        End();
        if (mRenderer) mRenderer.SetBlock(null);
    }

    private void FindRenderer()
    {
        if (!mRenderer) mRenderer = GetComponent<Renderer>();
    }

    private void Show(bool shown)
    {
        if (mRenderer) mRenderer.Enabled = shown;
    }

    private Camera? FindUICamera()
    {
        uint layers = uiLayerMask.Bits != 0 ? uiLayerMask.Bits : 1u << GameObject.Layer;
        var cameras = new List<Camera>();
        Transform.Root.GetComponentsInChildren(cameras);
        return cameras.Count == 1 ? cameras[0] : cameras.Find(camera => (camera.CullingMask.Bits & layers) == layers);
    }

    private void TurnToCamera()
    {
        if (m_RendererMode == RendererMode.Mesh || GetCamera() is not { } eye) return;
        if (m_RendererMode == RendererMode.Billboard) Billboard.FaceCamera(Transform, eye, billboardRotation);
        else if (Billboard.TryGetFacingRotation(Transform, Transform.Parent?.Forward ?? Vector3.UnitZ, eye.Transform.Position, out var rotation))
            Transform.Rotation = rotation * Mathx.AngleAxis(180, Vector3.UnitX);
    }
}
