namespace KX.Game;

/// <summary>Turns the camera by the player's drags.</summary>
internal sealed class DragRotation(CameraGoal aim, ViewValues view)
{
    private double lastDragStartTime;

    public bool cameraDragging { get; private set; }

    /// <summary>Whether a drag is old enough to turn the camera: the first movements of a touch are unintended.</summary>
    public bool IsSettled => Time.RealTime - lastDragStartTime > view.dragDelayTime;

    public void Start() => (cameraDragging, lastDragStartTime) = (true, Time.RealTime);

    /// <summary>Turns the camera by a drag, in pixels to the right and up, unless the player's setting locks the view.</summary>
    public void Move(float dx, float dy)
    {
        if (!ViewValues.isLockedView) aim.Turn(dy * view.pitchSensitivity, dx * view.yawSensitivity, view);
    }

    public void End() => cameraDragging = false;
}
