namespace Engine.UI;

/// <summary>What decides how large a unit of the interface is on the screen.</summary>
[Exposed]
public enum ScaleMode
{
    /// <summary>A fixed number of pixels.</summary>
    Constant = 0,

    /// <summary>The window, compared with the size that the interface was drawn for.</summary>
    WithScreen = 1,
}
