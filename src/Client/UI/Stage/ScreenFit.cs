using Engine.UI;
using KX.Const;
using Startup;

namespace KX.Manager;

/// <summary>Adapts the scale and orientation of the interface to the screen.</summary>
internal sealed class ScreenFit
{
    private CanvasScaler? scaler;
    private Vector2 fitted;
    private ScreenOrientation lastOrientation = ScreenOrientation.AutoRotation;

    /// <summary>Whether the window was changed to portrait format, and must be changed back.</summary>
    private bool isPortraitWindow;

    /// <summary>The orientation that was requested last.</summary>
    public ScreenOrientation Requested { get; private set; } = ScreenOrientation.AutoRotation;

    /// <summary>Sets the canvas to adapt, and scales it to fit the screen.</summary>
    public void SetCanvas(Canvas canvas)
    {
        scaler = canvas.GetComponent<CanvasScaler>();
        Fit(new Vector2(Screen.Width, Screen.Height));
    }

    /// <summary>
    /// Adapts the canvas when the screen size has changed. Returns true when the landscape orientation (left or right) has changed, or is known
    /// for the first time.
    /// </summary>
    public bool Update()
    {
        var size = new Vector2(Screen.Width, Screen.Height);
        if (size != fitted) Fit(size);
        var now = Screen.Orientation;
        if (now == lastOrientation || now is not (ScreenOrientation.LandscapeLeft or ScreenOrientation.LandscapeRight)) return false;
        lastOrientation = now;
        return true;
    }

    /// <summary>Adapts the interface to a requested orientation. Unless in full-screen mode, swaps width and height of the window.</summary>
    public void Turn(ScreenOrientation wanted)
    {
        Requested = wanted;
        bool isPortrait = wanted == ScreenOrientation.Portrait;
        if (scaler) scaler.ReferenceResolution = isPortrait ? GameConst.DESIGN_PORTRAIT : GameConst.DESIGN_LANDSCAPE;
        Fit(fitted);
        if (isPortrait == isPortraitWindow || Screen.IsFullScreen) return;
        isPortraitWindow = isPortrait;
        Screen.SetSize(Screen.Height, Screen.Width, fullScreen: false);
    }

    private void Fit(Vector2 size)
    {
        fitted = size;
        if (scaler) CanvasFit.Apply(scaler!, size);
    }
}
