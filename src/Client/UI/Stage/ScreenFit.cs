using Engine.UI;
using KX.Const;

namespace KX.Manager;

/// <summary>Fits the interface to the screen: how large it is drawn, and which way up.</summary>
internal sealed class ScreenFit
{
    /// <summary>From this shape on, a wider screen shows more at its sides; below it, more above and below.</summary>
    private const float WidestToFill = 1.6f;

    private CanvasScaler? scaler;
    private Vector2 fitted;
    private ScreenOrientation told = ScreenOrientation.AutoRotation;

    /// <summary>The window was turned for a portrait picture, and is to be turned back.</summary>
    private bool isTurned;

    /// <summary>Which way up the picture was last asked to be.</summary>
    public ScreenOrientation Wanted { get; private set; } = ScreenOrientation.AutoRotation;

    /// <summary>Fits a canvas from now on.</summary>
    public void Take(Canvas canvas)
    {
        scaler = canvas.GetComponent<CanvasScaler>();
        Fit(new Vector2(Screen.Width, Screen.Height));
    }

    /// <summary>Follows the screen, once a frame. True when it has come to be held by its other side.</summary>
    public bool Follow()
    {
        var size = new Vector2(Screen.Width, Screen.Height);
        if (size != fitted) Fit(size);
        var now = Screen.Orientation;
        if (now == told || now is not (ScreenOrientation.LandscapeLeft or ScreenOrientation.LandscapeRight)) return false;
        told = now;
        return true;
    }

    /// <summary>A window has no sides to be held by: it is made upright for a portrait, and wide again afterwards.</summary>
    public void Turn(ScreenOrientation wanted)
    {
        Wanted = wanted;
        bool isPortrait = wanted == ScreenOrientation.Portrait;
        if (scaler) scaler.ReferenceResolution = isPortrait ? GameConst.DESIGN_PORTRAIT : GameConst.DESIGN_LANDSCAPE;
        if (isPortrait == isTurned || Screen.IsFullScreen) return;
        isTurned = isPortrait;
        Screen.SetSize(Screen.Height, Screen.Width, fullScreen: false);
    }

    private void Fit(Vector2 size)
    {
        fitted = size;
        if (scaler) scaler.Match = size.X / size.Y >= WidestToFill ? 1 : 0;
    }
}
