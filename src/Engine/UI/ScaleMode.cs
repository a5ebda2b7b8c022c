namespace Engine.UI;

/// <summary>How the size of an interface unit on the screen is determined. The values are stored.</summary>
[Exposed]
public enum ScaleMode
{
    /// <summary>An interface unit is a fixed number of pixels, set by <see cref="CanvasScaler.Factor"/>.</summary>
    Constant = 0,

    /// <summary>An interface unit scales with the window's size, relative to <see cref="CanvasScaler.ReferenceResolution"/>.</summary>
    WithScreen = 1,
}
