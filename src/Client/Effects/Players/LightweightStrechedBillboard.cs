namespace KX.Game;

/// <summary>Keeps a long flat thing along the way its parent looks, with its face to the player.</summary>
public class LightweightStrechedBillboard : Behaviour
{
    /// <summary>Says along what it is stretched.</summary>
    public Transform? parent;

    protected override void OnLateFrame()
    {
        if (parent && WorldCamera.Current.OrNull() is { } camera && Billboard.AboutAxis(Transform, parent.Forward, camera.Transform.Position, out var rotation))
            Transform.Rotation = rotation;
    }
}
