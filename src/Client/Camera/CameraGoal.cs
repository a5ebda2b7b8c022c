namespace KX.Game;

/// <summary>Where the camera is to get to: messages and the player's hand change it, and the steps lead there.</summary>
internal sealed class CameraGoal
{
    private bool isSnapping;

    public Quaternion targetRotation { get; set; } = Quaternion.Identity;

    public float targetDistance { get; set; }

    public float targetFOV { get; set; }

    /// <summary>How high over the feet it looks.</summary>
    public float targetY { get; set; }

    /// <summary>Looking up is below 0.</summary>
    public float Pitch
    {
        get => Mathx.DeltaAngle(0, Mathx.ToEuler(targetRotation).X);
        set => targetRotation = Mathx.Euler(value, Yaw, 0);
    }

    public float Yaw
    {
        get => Mathx.ToEuler(targetRotation).Y;
        set => targetRotation = Mathx.Euler(Pitch, value, 0);
    }

    public void Set(Vector3 angle, float distance) => (targetRotation, targetDistance) = (Mathx.Euler(angle), distance);

    /// <summary>Turns from where it looks, within the limits of the view. Not even a wild turn gets over the top.</summary>
    public void Turn(float pitch, float yaw, ViewValues view) => targetRotation = Mathx.Euler(view.Within(Pitch + pitch), Yaw + yaw, 0);

    /// <summary>Be there in the next picture.</summary>
    public void Snap() => isSnapping = true;

    /// <summary>Puts the shot where it is to be, if that was asked for.</summary>
    internal bool TryTakeSnap(ref CameraShot shot)
    {
        if (!isSnapping) return false;
        isSnapping = false;
        (shot.Rotation, shot.Distance, shot.FieldOfView) = (targetRotation, targetDistance, targetFOV);
        shot.Offset = shot.Lag = default;
        return true;
    }
}
