namespace Engine.UI;

/// <summary>How the size of an interface unit on the screen is determined. The values are stored.</summary>
[Exposed]
public enum ScaleMode
{
    /// <summary>A fixed number of pixels.</summary>
    Constant = 0,

    /// <summary>By the window's size relative to the reference resolution.</summary>
    WithScreen = 1,
}
