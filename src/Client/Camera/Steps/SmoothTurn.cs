namespace KX.Game;

/// <summary>Turns the camera to a direction, with a soft start.</summary>
internal sealed class SmoothTurn(CameraGoal aim, ViewValues view, Follow follow)
{
    /// <summary>Seconds until it turns at its full speed.</summary>
    private const float rotateSpeedUpTime = 0.2f;

    private float time;

    public void Reset() => time = 0;

    /// <param name="ahead">The horizontal direction in which the camera shall look.</param>
    /// <param name="angle">The remaining angle, in degrees.</param>
    public void Turn(ref CameraShot shot, in CameraFrame frame, Vector3 ahead, float angle)
    {
        time += frame.Seconds;
        float rate = view.Curves.autoRotateSpeedCurve.Evaluate(angle) * MathF.Min(time / rotateSpeedUpTime, 1);
        var angles = Mathx.ToEuler(shot.Rotation);
        shot.Rotation = aim.targetRotation = Mathx.Euler(angles.X, Mathx.LerpAngle(angles.Y, Mathx.ToEuler(Mathx.LookRotation(ahead)).Y, rate * frame.Seconds), 0);
        shot.LagBehind(frame.LookAt, follow.delaySpeed * frame.Seconds);
        shot.Offset = view.OffsetOf(shot.Rotation);
    }
}
