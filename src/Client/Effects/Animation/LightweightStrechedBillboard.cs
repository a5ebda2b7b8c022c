namespace KX.Game;

/// <summary>A stretched billboard: lies along the forward direction of <see cref="parent"/>, and turns around that axis to the camera.</summary>
public class LightweightStrechedBillboard : Behaviour
{
    /// <summary>The transform whose forward direction is the axis of rotation; null for no rotation.</summary>
    public Transform? parent;

    protected override void OnLateFrame()
    {
        if (parent && WorldCamera.Current.OrNull() is { } camera && Billboard.TryGetFacingRotation(Transform, parent.Forward, camera.Transform.Position, out var rotation))
            Transform.Rotation = rotation;
    }
}
