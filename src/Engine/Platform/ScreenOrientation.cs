namespace Engine.Platform;

/// <summary>Which way up the picture is. The numbers are stored and sent.</summary>
public enum ScreenOrientation
{
    Portrait = 1,
    PortraitUpsideDown = 2,
    LandscapeLeft = 3,
    LandscapeRight = 4,

    /// <summary>As the device is held, which is only ever asked for.</summary>
    AutoRotation = 5,
}
