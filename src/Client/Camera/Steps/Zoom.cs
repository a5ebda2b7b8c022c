namespace KX.Game;

/// <summary>Changes the distance of the camera by the player's zoom input.</summary>
internal sealed class Zoom(CameraGoal aim, ViewValues view) : ICameraStep
{
    /// <summary>The strength of the zoom input that the next frame applies, in either direction; 0 without input.</summary>
    public float curScaleSpeed { get; set; }

    /// <summary>The direction of the zoom input: 1 to zoom out, -1 to zoom in.</summary>
    public float scaleDirection { get; set; }

    /// <summary>Whether a locked view (<see cref="ViewValues.isLockedView"/>) also ignores zoom input.</summary>
    public bool isLockCameraMode { get; set; }

    /// <summary>Sets the zoom input for the next frame.</summary>
    /// <param name="delta">Positive to zoom out.</param>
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

        // A mouse wheel turns in notches; the distance between them is interpolated here.
        float left = MathF.Abs(aim.targetDistance - shot.Distance);
        shot.Distance = Mathx.MoveTowards(shot.Distance, aim.targetDistance, view.Curves.scaleCameraDistance2Speed.Evaluate(left) * frame.Seconds);
        if (view.PitchAt(shot.Distance) is { } pitch) aim.Pitch = pitch;
        return false;
    }
}
