namespace KX.Game;

/// <summary>The smooth transition between two view modes.</summary>
internal sealed class ViewTransition(CameraGoal aim, ViewValues view) : ICameraStep
{
    private CameraShot start;
    private bool isRunning;
    private float time;

    /// <summary>Whether a transition between two view modes is in progress.</summary>
    public bool changeViewMode { get; private set; }

    // ---- The speed of each curve ------------------------------------------------------------------------------

    public float disScaleTimeInCVM { get; set; } = 1;

    public float posScaleTimeInCVM { get; set; } = 1;

    public float rotateAngleScaleTimeInCVM { get; set; } = 1;

    public void Start() => (changeViewMode, isRunning) = (true, false);

    public void Stop() => changeViewMode = false;

    public bool Take(ref CameraShot shot, in CameraFrame frame)
    {
        if (!changeViewMode || frame.IsFrozen) return false;
        if (!isRunning) (isRunning, start, time) = (true, shot, 0);
        time += frame.Seconds;
        bool isOver = true;
        shot.FieldOfView = Mathx.Lerp(start.FieldOfView, aim.targetFOV, ProgressOf(view.Curves.fov2TimeInCVM, 1, ref isOver));
        shot.Distance = Mathx.Lerp(start.Distance, aim.targetDistance, ProgressOf(view.Curves.dis2TimeInCVM, disScaleTimeInCVM, ref isOver));
        shot.Target = Vector3.Lerp(start.Target, frame.LookAt, ProgressOf(view.Curves.pos2TimeInCVM, posScaleTimeInCVM, ref isOver));
        if (view.PitchAt(shot.Distance) is { } pitch) aim.Pitch = pitch;
        shot.Turn(Quaternion.Lerp(start.Rotation, aim.targetRotation, ProgressOf(view.Curves.rotateAngle2TimeInCVM, rotateAngleScaleTimeInCVM, ref isOver)));
        (shot.Offset, shot.Lag) = (view.OffsetOf(shot.Rotation), default);
        changeViewMode = !isOver;
        return true;
    }

    /// <summary>Returns the current value of a progress curve, from 0 to 1.</summary>
    /// <param name="haste">The factor of the curve's speed.</param>
    /// <param name="isOver">Set to false if the curve has not reached its end.</param>
    private float ProgressOf(AnimationCurve curve, float haste, ref bool isOver)
    {
        float now = time * haste;
        if (curve.Length == 0 || now >= curve.Keys[^1].Time) return 1;
        isOver = false;
        return Math.Clamp(curve.Evaluate(now), 0, 1);
    }
}
