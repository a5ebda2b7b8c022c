using System.Collections;
using Engine.Assets;
using Engine.Rendering;
using Engine.UI;
using KX.Const;
using KX.Core;
using KX.Game;
using KX.Utility;

namespace KX.Manager;

// The part of the interface facade for the screen: canvases and their cameras, visibility and orientation. Partly implemented in the folder Stage.
public partial class UIManager
{
    internal const string OverlayKey = "PROFILER_OVERLAY_STATE";

    private readonly ScreenFit screenFit = new();
    private readonly WorldCanvas worldCanvas = new();
    private readonly List<Canvas> canvases = [];
    private Canvas? rootCanvas;
    private Light? foundLight;
    private BleedOverlay? bleedOverlay;

    // ---- Canvases and cameras --------------------------------------------------------------------------------

    /// <summary>The root canvas of the interface. If the scene has none, it is created on first use, and survives scene changes.</summary>
    [Exposed]
    public Canvas uiRootCanvas
    {
        get
        {
            if (!rootCanvas)
            {
                rootCanvas = FindOrMake(GameConst.ROOT_CANVAS_GO_NAME, GameConst.ROOT_CANVAS_PREFAB);
                screenFit.SetCanvas(rootCanvas);
                InitDebuggerWin();
            }

            return rootCanvas!;
        }
    }

    /// <summary>The canvas for interface elements in the world, such as name plates.</summary>
    [Exposed] public Canvas ui3DRoot => worldCanvas.Get(worldCamera, static () => FindOrMake(GameConst.ROOT_3D_CANVAS_NAME, GameConst.ROOT_3D_CANVAS_PREFAB));

    [Exposed] public Camera? uiCamera => uiRootCanvas.Camera.OrNull();

    /// <summary>The camera that renders the world; the main camera of the scene unless another one is set.</summary>
    [Exposed] public Camera? worldCamera { get => WorldCamera.Current.OrNull() ?? Camera.Main; set => WorldCamera.Current = value; }

    /// <summary>
    /// Converts a position in the world to that of an interface element at the same point of the screen. Divide the result by its w.
    /// </summary>
    [Exposed] public Matrix4x4 World2UI => worldCanvas.WorldToInterface;

    [Exposed] public Light? uiLight => foundLight.OrNull() ?? (foundLight = uiRootCanvas.GetComponentInChildren<Light>());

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
            if (!bleedOverlay) bleedOverlay = (uiCamera.OrNull()?.GameObject ?? uiRootCanvas.GameObject).GetOrAddComponent<BleedOverlay>();
            return bleedOverlay!;
        }
    }

    [Exposed] public bool CheckScreenPointInRectangle(RectTransform rect, Vector2 point) => rect.Rect.Contains(ScreenPointToLocalPoint(rect, point));

    [Exposed]
    public Vector2 ScreenPointToLocalPoint(RectTransform rect, Vector2 point)
    {
        var position = uiCamera.OrNull()?.ScreenToWorldPoint(new Vector3(point, 0)) ?? new Vector3(point, 0);
        var local = rect.InverseTransformPoint(position);
        return new Vector2(local.X, local.Y);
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

    // ---- Visibility and orientation --------------------------------------------------------------------------

    [Exposed] public void HideAllUI() => uiRootCanvas.GameObject.SetActive(false);

    [Exposed] public void RestoreAllUI() => uiRootCanvas.GameObject.SetActive(true);

    /// <summary>
    /// Hides the canvases of the interface, except the layer "Loading", until <see cref="ShowChildCanvasAfterLoading"/>. Affects only those that were
    /// active at the very first call.
    /// </summary>
    [Exposed]
    public void HideChildCanvasInLoading()
    {
        if (canvases.Count == 0) uiRootCanvas.GameObject.GetComponentsInChildren(canvases);
        ShowCanvases(false);
    }

    [Exposed] public void ShowChildCanvasAfterLoading() => ShowCanvases(true);

    [Exposed] public void HideTopLogo() => worldCanvas.IsHidden = true;

    [Exposed]
    public void RestoreTopLogo()
    {
        _ = ui3DRoot;
        worldCanvas.IsHidden = false;
    }

    public void Flash(Color color, float seconds) => ScreenFlash.Show(color, seconds);

    /// <summary>Whether the screen rotates with the device instead of staying in a requested orientation.</summary>
    public bool ScreenAutoRotation() => screenFit.Requested == ScreenOrientation.AutoRotation;

    private void ShowCanvases(bool shown)
    {
        foreach (var canvas in canvases)
            if (canvas && canvas.GameObject.Name != "Loading") canvas.Enabled = shown;
    }

    private void Turn(ScreenOrientation wanted)
    {
        _ = uiRootCanvas;
        screenFit.Turn(wanted);
    }

    // ---- For developers --------------------------------------------------------------------------------------

    /// <summary>The last value that <see cref="SetShowLog"/> got: whether the developers' window is shown.</summary>
    [Exposed] public bool isOpenDebugger { get; set; } = true;

    /// <summary>Shows or hides the developers' window, and starts or stops writing the log to a file.</summary>
    /// <param name="maxShowCount">Not used any more, like <paramref name="isCollapse"/>.</param>
    [Exposed]
    public void SetShowLog(bool isOpen, int maxShowCount, bool isCollapse)
    {
        isOpenDebugger = OutputLogFile.recordLogFile = isOpen;
        DeveloperTools.Show(isOpen);
    }

    /// <summary>Shows the developers' window and writes the log to a file in builds for developers, and turns both off in others.</summary>
    [Exposed] public void InitDebuggerWin() => SetShowLog(ClientBuild.IsForDevelopers, 20, true);

    /// <summary>Shows or hides the frame rate and memory use, and saves this setting.</summary>
    [Exposed]
    public void SetProfilerOverlay(bool isOpen)
    {
        PrefsUtil.SetBool(OverlayKey, isOpen);
        facade.SendMessageCommand("showFPS", isOpen ? 1 : 0);
    }

    /// <summary>Destroys the logo of the first scene at the end of the frame, if there is one.</summary>
    [Exposed]
    public IEnumerator DelayDestroyLogo()
    {
        yield return WaitEndOfFrame.Instance;
        EngineObject.DestroyNow(GameObject.Find("InitLogo"));
    }
}
