namespace KX.Game;

/// <summary>Looks the hero in the face, when one comes near enough.</summary>
public sealed class NearMode : ICameraStep
{
    public bool inNearMode { get; private set; }

    public void Enter()
    {
    }

    public void Leave() => inNearMode = false;

    public void ForbidTouch(bool forbidden)
    {
    }

    public void ForbidPhoto(bool forbidden)
    {
    }

    public bool Take(ref CameraShot shot, in CameraFrame frame) => false;
}
