namespace KX.Game;

/// <summary>Brings the camera before walls.</summary>
public sealed class PullIn : ICameraStep
{
    public bool Take(ref CameraShot shot, in CameraFrame frame) => false;
}
