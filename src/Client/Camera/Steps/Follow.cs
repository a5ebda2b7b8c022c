namespace KX.Game;

/// <summary>Moves the camera with the hero, and turns it smoothly towards its goal. Lags behind the hero only after slow motion.</summary>
internal sealed class Follow(CameraGoal aim, ViewValues view) : ICameraStep
{
    private float delaySpeedBackup = 8;

    /// <summary>How fast the camera returns to the hero after slow motion: the fraction of its <see cref="CameraShot.Lag"/> per second.</summary>
    public float delaySpeed { get; set; } = 8;

    /// <summary>Changes <see cref="delaySpeed"/>. <see cref="ResetDelay"/> restores the value from before the last call.</summary>
    public void Delay(float speed) => (delaySpeedBackup, delaySpeed) = (delaySpeed, speed);

    public void ResetDelay() => delaySpeed = delaySpeedBackup;

    public bool Take(ref CameraShot shot, in CameraFrame frame)
    {
        shot.LagBehind(frame.LookAt, delaySpeed * frame.Seconds);
        float left = Mathx.Angle(shot.Rotation, aim.targetRotation);
        float speed = view.Curves.dragCameraAngle2Time.Evaluate(left);
        float fraction = left > 0 && speed > 0 ? speed * frame.Seconds / left : 1;
        shot.Turn(Quaternion.Lerp(shot.Rotation, aim.targetRotation, MathF.Min(fraction, 1)));
        shot.Offset = view.OffsetOf(shot.Rotation);
        return false;
    }
}
