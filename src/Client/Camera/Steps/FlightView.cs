namespace KX.Game;

/// <summary>Looks higher, wider and askew while the hero flies.</summary>
public sealed class FlightView : ICameraStep
{
    /// <summary>How fast the camera follows in flight, and in haste.</summary>
    public float flyDelay { get; set; } = 7;

    public float flyBoostDelay { get; set; } = 7;

    public void Start()
    {
    }

    public void End()
    {
    }

    public void ChangeMode()
    {
    }

    /// <param name="pan">To the side and up, in degrees.</param>
    public void Turn(Vector2 pan)
    {
    }

    public void SetBoost(bool boost)
    {
    }

    /// <summary>The view widens as haste begins, and comes back.</summary>
    public void Widen(bool wide)
    {
    }

    public bool Take(ref CameraShot shot, in CameraFrame frame) => false;
}
