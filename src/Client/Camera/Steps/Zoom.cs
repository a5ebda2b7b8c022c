namespace KX.Game;

/// <summary>Brings the camera nearer, and takes it away.</summary>
public sealed class Zoom : ICameraStep
{
    public bool isLockCameraMode { get; set; }

    /// <summary>Above 0 it goes away.</summary>
    public void Request(float delta)
    {
    }

    public bool Take(ref CameraShot shot, in CameraFrame frame) => false;
}
