namespace KX.Game;

/// <summary>Brings the camera nearer, and takes it away.</summary>
internal sealed class Zoom(CameraGoal aim, ViewValues view) : ICameraStep
{
    /// <summary>A wish that no frame has seen yet; 0 when there is none.</summary>
    public float curScaleSpeed { get; set; }

    /// <summary>1 away, -1 nearer.</summary>
    public float scaleDirection { get; set; }

    /// <summary>A locked view keeps its distance, too.</summary>
    public bool isLockCameraMode { get; set; }

    /// <param name="delta">Above 0 it goes away.</param>
    public void Request(float delta)
    {
        if (isLockCameraMode && ViewValues.isLockedView) return;
        scaleDirection = delta > 0 ? 1 : -1;
        curScaleSpeed = view.Curves.scaleCameraDistance2Speed.Evaluate(MathF.Abs(delta));
    }

    public bool Take(ref CameraShot shot, in CameraFrame frame)
    {
        float step = curScaleSpeed > 0.0001f ? view.Curves.scaleSpeed2DecTime.Evaluate(curScaleSpeed) * 10 : 0;
        if (step >= 0.001f)
        {
            aim.targetDistance = view.WithinReach(aim.targetDistance + (step * scaleDirection));
            curScaleSpeed = 0;
        }

        // A wheel knows only notches: the way between them is ours.
        float left = MathF.Abs(aim.targetDistance - shot.Distance);
        shot.Distance = Mathx.MoveTowards(shot.Distance, aim.targetDistance, view.Curves.scaleCameraDistance2Speed.Evaluate(left) * frame.Seconds);
        if (view.PitchAt(shot.Distance) is { } pitch) aim.Pitch = pitch;
        return false;
    }
}
