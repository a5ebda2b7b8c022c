using System.Collections;
using Engine.Assets;
using Engine.Rendering;
using Engine.UI;
using KX.Const;
using KX.Core;
using KX.Game;
using KX.Utility;

namespace KX.Manager;

// The canvases, the cameras that show them, and the way from the world to the interface.
public partial class UIManager
{
    /// <summary>From this shape on, a wider screen shows more at its sides; below it, more above and below.</summary>
    private const float WidestToFill = 1.6f;

    private const string OverlayKey = "PROFILER_OVERLAY_STATE";

    private readonly List<Canvas> canvases = [];
    private Canvas? rootCanvas;
    private CanvasScaler? canvasScaler;
    private Canvas? _ui3DRoot;
    private Camera? _worldCamera;
    private Light? _uiLight;
    private BleedOverlay? _bleedBehavior;
    private Matrix4x4 worldToUIMatrix = Matrix4x4.Identity;
    private float lastWorldCameraFov;
    private float lastUICameraSize;
    private bool hideTopLogo;

    private Vector2 lastScreen;
    private ScreenOrientation lastOrientation = ScreenOrientation.AutoRotation;
    private ScreenOrientation desiredOrientation = ScreenOrientation.AutoRotation;

    /// <summary>The window was turned for a portrait picture, and is to be turned back.</summary>
    private bool isTurned;

    // ---- Canvases and cameras --------------------------------------------------------------------------------

    /// <summary>The canvas that carries everything on the screen. It is made when it is first asked for, and outlives the scenes.</summary>
    [Exposed]
    public Canvas uiRootCanvas
    {
        get
        {
            if (!rootCanvas)
            {
                rootCanvas = FindOrMake(GameConst.ROOT_CANVAS_GO_NAME, GameConst.ROOT_CANVAS_PREFAB);
                canvasScaler = rootCanvas.GetComponent<CanvasScaler>();
                InitScaler();
                InitDebuggerWin();
            }

            return rootCanvas!;
        }
    }

    /// <summary>The canvas for what floats in the world, such as the plates with names.</summary>
    [Exposed]
    public Canvas ui3DRoot
    {
        get
        {
            if (!_ui3DRoot)
            {
                _ui3DRoot = FindOrMake(GameConst.ROOT_3D_CANVAS_NAME, GameConst.ROOT_3D_CANVAS_PREFAB);
                // It has no scale yet.
                lastWorldCameraFov = 0;
            }

            if (!_ui3DRoot!.Camera) _ui3DRoot.Camera = worldCamera;
            return _ui3DRoot;
        }
    }

    [Exposed] public Camera? uiCamera => uiRootCanvas.Camera.OrNull();

    /// <summary>The camera that shows the world: the one that was set, or the main one of the scene.</summary>
    [Exposed] public Camera? worldCamera { get => _worldCamera.OrNull() ?? Camera.Main; set => _worldCamera = value; }

    [Exposed] public Light? uiLight => _uiLight.OrNull() ?? (_uiLight = uiRootCanvas.GetComponentInChildren<Light>());

    [Exposed]
    public bool uiLightActive
    {
        get => uiLight.OrNull() is { Enabled: true };
        set
        {
            if (uiLight.OrNull() is { } light) light.Enabled = value;
        }
    }

    [Exposed]
    public BleedOverlay bleedBehavior
    {
        get
        {
            if (!_bleedBehavior) _bleedBehavior = (uiCamera.OrNull()?.GameObject ?? uiRootCanvas.GameObject).GetOrAddComponent<BleedOverlay>();
            return _bleedBehavior!;
        }
    }

    /// <summary>Shows the developers' window, and writes the log into a file.</summary>
    [Exposed] public bool isOpenDebugger { get; set; } = true;

    /// <param name="maxShowCount">Without a meaning any more, like <paramref name="isCollapse"/>.</param>
    [Exposed] public void SetShowLog(bool isOpen, int maxShowCount, bool isCollapse) => isOpenDebugger = OutputLogFile.recordLogFile = isOpen;

    /// <summary>Developers see their window from the start.</summary>
    [Exposed] public void InitDebuggerWin() => SetShowLog(ClientBuild.IsForDevelopers, 20, true);

    /// <summary>Shows the frame rate over everything, and keeps to it in later games.</summary>
    [Exposed]
    public void SetProfilerOverlay(bool isOpen)
    {
        PrefsUtil.SetBool(OverlayKey, isOpen);
        facade.SendMessageCommand("showFPS", isOpen ? 1 : 0);
    }

    /// <summary>Takes the logo away that the first scene may show until the launcher is there.</summary>
    [Exposed]
    public IEnumerator DelayDestroyLogo()
    {
        yield return WaitEndOfFrame.Instance;
        EngineObject.DestroyNow(GameObject.Find("InitLogo"));
    }

    private void InitScaler()
    {
        lastScreen = new Vector2(Screen.Width, Screen.Height);
        if (canvasScaler) canvasScaler.Match = lastScreen.X / lastScreen.Y >= WidestToFill ? 1 : 0;
    }

    private static Canvas FindOrMake(string name, string templatePath)
    {
        if (GameObject.Find(name).OrNull()?.GetComponent<Canvas>() is { } found) return found;
        var template = AssetStore.LoadBuiltIn<GameObject>(templatePath)
            ?? throw new FileNotFoundException($"The game lacks its file {templatePath}. Install it anew.");
        var root = GameObject.Instantiate(template);
        GameObject.KeepAcrossScenes(root);
        return root.GetComponent<Canvas>()!;
    }

    // ---- From the world to the interface ---------------------------------------------------------------------

    /// <summary>Takes a place in the world to the place on the root canvas that covers it on the screen, before the division by w.</summary>
    [Exposed] public Matrix4x4 World2UI => worldToUIMatrix;

    private void CalculateWorldToUIMatrix()
    {
        if (uiCamera.OrNull() is not { } flat || worldCamera.OrNull() is not { } deep) return;
        Matrix4x4.Invert(flat.ViewMatrix * flat.ProjectionMatrix, out var fromScreen);
        worldToUIMatrix = deep.ViewMatrix * deep.ProjectionMatrix * fromScreen;
    }

    /// <summary>Gives what floats in the world one size on the screen, whatever the world's camera does.</summary>
    private void UpdateWorldUIScale()
    {
        if (!_ui3DRoot || uiCamera.OrNull() is not { } flat || worldCamera.OrNull() is not { } deep) return;
        if (Mathx.Approximately(deep.FieldOfView, lastWorldCameraFov) && Mathx.Approximately(flat.OrthographicSize, lastUICameraSize)) return;
        (lastWorldCameraFov, lastUICameraSize) = (deep.FieldOfView, flat.OrthographicSize);
        ui3DRoot.GameObject.SetActive(!hideTopLogo);
        float reach = MathF.Tan(deep.FieldOfView * Mathx.DegreesToRadians / 2);
        ui3DRoot.Transform.LocalScale = new Vector3(uiRootCanvas.Transform.LocalScale.Z * reach / flat.OrthographicSize);
    }

    [Exposed]
    public bool CheckScreenPointInRectangle(RectTransform rect, Vector2 point) => rect.Rect.Contains(ScreenPointToLocalPoint(rect, point));

    [Exposed]
    public Vector2 ScreenPointToLocalPoint(RectTransform rect, Vector2 point)
    {
        var world = uiCamera.OrNull()?.ScreenToWorldPoint(new Vector3(point, 0)) ?? new Vector3(point, 0);
        var local = rect.InverseTransformPoint(world);
        return new Vector2(local.X, local.Y);
    }

    // ---- Hiding ----------------------------------------------------------------------------------------------

    [Exposed] public void HideAllUI() => uiRootCanvas.GameObject.SetActive(false);

    [Exposed] public void RestoreAllUI() => uiRootCanvas.GameObject.SetActive(true);

    /// <summary>Shows nothing but what tells of the loading, while a level comes.</summary>
    [Exposed]
    public void HideChildCanvasInLoading()
    {
        if (canvases.Count == 0) uiRootCanvas.GameObject.GetComponentsInChildren(canvases);
        ShowCanvases(false);
    }

    [Exposed] public void ShowChildCanvasAfterLoading() => ShowCanvases(true);

    private void ShowCanvases(bool shown)
    {
        foreach (var canvas in canvases)
            if (canvas && canvas.GameObject.Name != "Loading") canvas.Enabled = shown;
    }

    [Exposed]
    public void HideTopLogo()
    {
        hideTopLogo = true;
        _ui3DRoot.OrNull()?.GameObject.SetActive(false);
    }

    [Exposed]
    public void RestoreTopLogo()
    {
        hideTopLogo = false;
        ui3DRoot.GameObject.SetActive(true);
    }

    // ---- Which way up ----------------------------------------------------------------------------------------

    /// <summary>Whether the picture follows the device.</summary>
    public bool ScreenAutoRotation() => desiredOrientation == ScreenOrientation.AutoRotation;

    private void CheckScreenOrientation()
    {
        if (lastScreen != new Vector2(Screen.Width, Screen.Height)) InitScaler();
        var now = Screen.Orientation;
        if (now == lastOrientation || now is not (ScreenOrientation.LandscapeLeft or ScreenOrientation.LandscapeRight)) return;
        lastOrientation = now;
        facade.SendMessageCommand("ON_ORIENTATION_CHANGED", now == ScreenOrientation.LandscapeLeft ? GameConst.ORIENTATION_LEFT : GameConst.ORIENTATION_RIGHT);
    }

    /// <summary>A window has no sides to be held by: it is made upright for a portrait, and wide again afterwards.</summary>
    private void SetScreenOrientation(ScreenOrientation orientation)
    {
        desiredOrientation = orientation;
        bool isPortrait = orientation == ScreenOrientation.Portrait;
        _ = uiRootCanvas;
        if (canvasScaler) canvasScaler.ReferenceResolution = isPortrait ? GameConst.DESIGN_PORTRAIT : GameConst.DESIGN_LANDSCAPE;
        if (isPortrait == isTurned || Screen.IsFullScreen) return;
        isTurned = isPortrait;
        Screen.SetSize(Screen.Height, Screen.Width, fullScreen: false);
    }
}
