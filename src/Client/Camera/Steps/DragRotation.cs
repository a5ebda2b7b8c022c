namespace KX.Game;

/// <summary>Turns the view by the player's hand.</summary>
internal sealed class DragRotation(CameraGoal aim, ViewValues view)
{
    private double lastDragStartTime;

    public bool cameraDragging { get; private set; }

    /// <summary>A touch begins with a tremble, which doesn't count.</summary>
    public bool IsSettled => Time.RealTime - lastDragStartTime > view.dragDelayTime;

    public void Start() => (cameraDragging, lastDragStartTime) = (true, Time.RealTime);

    /// <summary>In pixels.</summary>
    public void Move(float dx, float dy)
    {
        if (!ViewValues.isLockedView) aim.Turn(dy * view.pitchSensitivity, dx * view.yawSensitivity, view);
    }

    public void End() => cameraDragging = false;
}
