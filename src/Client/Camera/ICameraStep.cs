namespace KX.Game;

/// <summary>One rule of the camera.</summary>
internal interface ICameraStep
{
    /// <summary>Changes the shot. True: the picture is mine, and whoever comes after me waits.</summary>
    bool Take(ref CameraShot shot, in CameraFrame frame);
}
