namespace KX.Game;

/// <summary>Comes round behind a hero who follows a path.</summary>
public sealed class TurnBehind : ICameraStep
{
    public void Start()
    {
    }

    public void Stop()
    {
    }

    /// <summary>The player has turned the view himself.</summary>
    public void Pause()
    {
    }

    public bool Take(ref CameraShot shot, in CameraFrame frame) => false;
}
