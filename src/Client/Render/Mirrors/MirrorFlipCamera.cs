using Engine.Rendering;

namespace KX.Game;

/// <summary>Keeps its object's camera at the mirror image of <see cref="mainCamera"/>, and can flip the rendered image.</summary>
public class MirrorFlipCamera : Behaviour, ICameraHooks
{
    public bool flipHorizontal;
    public bool flipVertical;
    public Camera? mainCamera;

    /// <summary>The position of the mirror, a horizontal plane.</summary>
    public Transform? plane;

    private Camera? own;

    protected override void OnAdded() => own = GetComponent<Camera>();

    protected override void OnFrame()
    {
        if (!mainCamera || !plane) return;
        var place = plane!.InverseTransformPoint(mainCamera!.Transform.Position);
        var turn = mainCamera.Transform.LocalEulerAngles;
        Transform.Position = plane.TransformPoint(place with { Y = -place.Y });
        Transform.LocalEulerAngles = new Vector3(-turn.X, turn.Y, -turn.Z);
    }

    void ICameraHooks.OnBeforeCull()
    {
        if (!own) return;
        own!.ResetView();
        own.ResetProjection();
        own.ProjectionMatrix *= Matrix4x4.CreateScale(flipHorizontal ? -1 : 1, flipVertical ? -1 : 1, 1);
        // An image that is flipped both ways is only rotated: the winding order stays.
        own.InvertsCulling = flipHorizontal != flipVertical;
    }
}
