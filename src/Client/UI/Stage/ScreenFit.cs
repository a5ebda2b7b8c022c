using Engine.UI;
using KX.Const;

namespace KX.Manager;

/// <summary>Adapts the scale and orientation of the interface to the screen.</summary>
internal sealed class ScreenFit
{
    /// <summary>
    /// The minimum aspect ratio at which the interface is scaled to the height of the screen. On narrower screens, it is scaled to the width.
    /// </summary>
    private const float MinWideAspect = 1.6f;

    /// <summary>
    /// The height of the interface on narrow screens, in its pixels. It has the full width of its design down to an aspect ratio of 4:3. On
    /// narrower screens it would become tiny with that width, so it gets less.
    /// </summary>
    private const float NarrowHeight = 1000;

    /// <summary>The minimum width of the interface, in its pixels. All panels fit into it.</summary>
    private const float MinWidth = 824;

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
        if (!scaler) return;
        float aspect = size.X / size.Y, width = scaler!.ReferenceResolution.X;
        scaler.Match = aspect >= MinWideAspect ? 1 : 0;
        scaler.Factor = aspect >= MinWideAspect ? 1 : width / Math.Clamp(NarrowHeight * aspect, Math.Min(MinWidth, width), width);
    }
}
