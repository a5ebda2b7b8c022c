namespace KX.Game;

/// <summary>Turns the camera and its goal to a direction, with a soft start.</summary>
internal sealed class SmoothTurn(CameraGoal aim, ViewValues view, Follow follow)
{
    /// <summary>Seconds from the start of a turn until the camera turns at full speed.</summary>
    private const float rotateSpeedUpTime = 0.2f;

    private float time;

    public void Reset() => time = 0;

    /// <summary>Continues the turn for one frame.</summary>
    /// <param name="ahead">The direction towards which the camera turns. Only its yaw counts.</param>
    /// <param name="angle">The angle between the camera's direction and the final one, in degrees. It determines the speed.</param>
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
