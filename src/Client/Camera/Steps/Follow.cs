namespace KX.Game;

/// <summary>Keeps the camera behind the hero without delay, and turns it smoothly towards its goal.</summary>
internal sealed class Follow(CameraGoal aim, ViewValues view) : ICameraStep
{
    private float delaySpeedBackup = 8;

    /// <summary>How fast the camera catches up after turns and slow motion: the fraction of the lag per second.</summary>
    public float delaySpeed { get; set; } = 8;

    /// <summary>Sets another <see cref="delaySpeed"/>, until <see cref="ResetDelay"/>.</summary>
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
