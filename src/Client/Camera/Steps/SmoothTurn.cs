namespace KX.Game;

/// <summary>Swings the camera round behind somebody, beginning softly.</summary>
internal sealed class SmoothTurn(CameraGoal aim, ViewValues view, Follow follow)
{
    /// <summary>Seconds until it turns at its full speed.</summary>
    private const float rotateSpeedUpTime = 0.2f;

    private float time;

    public void Rest() => time = 0;

    /// <param name="ahead">Where the camera shall look, on level ground.</param>
    /// <param name="angle">How far it has to turn, in degrees.</param>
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
