namespace KX.Game;

/// <summary>The rotation, distance and field of view that the camera moves towards, and its look-at height. Messages and input set them.</summary>
internal sealed class CameraGoal
{
    private bool isSnapping;

    public Quaternion targetRotation { get; set; } = Quaternion.Identity;

    public float targetDistance { get; set; }

    public float targetFOV { get; set; }

    /// <summary>The look-at height above the hero's feet, before <see cref="ViewValues.HeightAt"/> adapts it to the distance.</summary>
    public float targetY { get; set; }

    /// <summary>The pitch that the camera moves towards, in degrees; negative when looking up.</summary>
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

    /// <summary>Adds to pitch and yaw, in degrees, and keeps the pitch within the limits of the view mode.</summary>
    public void Turn(float pitch, float yaw, ViewValues view) => targetRotation = Mathx.Euler(view.Within(Pitch + pitch), Yaw + yaw, 0);

    /// <summary>Moves the camera to its goal in the next frame, without a transition.</summary>
    public void Snap() => isSnapping = true;

    /// <summary>Moves the shot to the goal and returns true, if <see cref="Snap"/> was called since the last time.</summary>
    internal bool TryTakeSnap(ref CameraShot shot)
    {
        if (!isSnapping) return false;
        isSnapping = false;
        (shot.Rotation, shot.Distance, shot.FieldOfView) = (targetRotation, targetDistance, targetFOV);
        shot.Offset = shot.Lag = default;
        return true;
    }
}
