using Engine.Rendering;

namespace KX.Game;

/// <summary>Looks back at a main camera from behind a mirror, and turns its own picture over.</summary>
public class MirrorFlipCamera : Behaviour, ICameraHooks
{
    public bool flipHorizontal;
    public bool flipVertical;
    public Camera? mainCamera;

    /// <summary>Its y looks out of the mirror.</summary>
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
        // Turned over both ways, a picture is only upside down.
        own.InvertsCulling = flipHorizontal != flipVertical;
    }
}
