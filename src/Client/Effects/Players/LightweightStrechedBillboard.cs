namespace KX.Game;

/// <summary>A stretched billboard: lies along the forward direction of <see cref="parent"/>, and turns around that axis to the camera.</summary>
public class LightweightStrechedBillboard : Behaviour
{
    /// <summary>The transform that defines the axis; without it, the billboard doesn't turn.</summary>
    public Transform? parent;

    protected override void OnLateFrame()
    {
        if (parent && WorldCamera.Current.OrNull() is { } camera && Billboard.TryGetFacingRotation(Transform, parent.Forward, camera.Transform.Position, out var rotation))
            Transform.Rotation = rotation;
    }
}
