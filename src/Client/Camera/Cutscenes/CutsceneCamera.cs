using Engine.Animation;
using Engine.Rendering;
using KX.Game;

namespace KX.Manager;

/// <summary>The hero's camera while a cutscene controls it. Disposing of it restores position, field of view, layers and shakes.</summary>
internal sealed class CutsceneCamera : IDisposable
{
    private readonly CameraView view;
    private readonly Camera camera;
    private readonly IDisposable control;
    private readonly (Vector3 Place, Quaternion Rotation, float FieldOfView, LayerMask Mask) before;

    private CutsceneCamera(CameraView view, Camera camera)
    {
        (this.view, this.camera) = (view, camera);
        before = (view.Transform.Position, view.Transform.Rotation, camera.FieldOfView, camera.CullingMask);
        view.StopShake();
        control = view.TakeControl();
    }

    /// <summary>Takes control of the camera. Null while no camera follows the hero.</summary>
    public static CutsceneCamera? Take() =>
        WorldCamera.Current.OrNull() is { } camera && camera.GetComponentInParent<CameraView>() is { } view ? new CutsceneCamera(view, camera) : null;

    public bool IsThere => view && camera;

    /// <summary>Sets the world position of the hero's camera, and its angles and vertical field of view in degrees.</summary>
    public void MoveTo(Vector3 place, Vector3 angles, float fieldOfView)
    {
        view.Transform.SetPositionAndRotation(place, Mathx.Euler(angles));
        camera.FieldOfView = fieldOfView;
    }

    public ClipPlayer Shaker => view.GameObject.GetOrAddComponent<ClipPlayer>();

    public void Dispose()
    {
        if (!IsThere) return;
        view.Transform.SetPositionAndRotation(before.Place, before.Rotation);
        (camera.FieldOfView, camera.CullingMask) = (before.FieldOfView, before.Mask);
        control.Dispose();
        view.ResumeShake();
    }
}
