namespace Engine.Platform;

/// <summary>The orientation of the screen.</summary>
public enum ScreenOrientation
{
    Portrait = 1,
    PortraitUpsideDown = 2,
    LandscapeLeft = 3,
    LandscapeRight = 4,

    /// <summary>Follows the device. Only used in requests, never reported.</summary>
    AutoRotation = 5,
}
