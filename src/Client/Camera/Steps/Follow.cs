namespace KX.Game;

/// <summary>Leads the camera behind the hero, and turns it to where it is to look.</summary>
public sealed class Follow : ICameraStep
{
    /// <summary>How fast it follows in turns and slow motion, a second.</summary>
    public float delaySpeed { get; private set; } = 8;

    /// <summary>Follows otherwise until <see cref="ResetDelay"/>.</summary>
    public void Delay(float speed)
    {
    }

    public void ResetDelay()
    {
    }

    public bool Take(ref CameraShot shot, in CameraFrame frame) => false;
}
