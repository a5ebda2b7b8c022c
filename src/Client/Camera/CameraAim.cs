namespace KX.Game;

/// <summary>Where the camera is to get to: messages and the player's hand change it, and the steps lead there.</summary>
public sealed class CameraAim
{
    public Quaternion targetRotation { get; set; } = Quaternion.Identity;

    public float targetDistance { get; set; }

    public float targetFOV { get; set; }

    /// <summary>How high over the feet it looks.</summary>
    public float targetY { get; set; }
}
