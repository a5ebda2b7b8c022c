using Engine.Animation;
using Engine.Rendering;
using KX.Core;

namespace KX.Game;

/// <summary>Turns the head and the eyes to the camera, or to a selected target.</summary>
[Exposed]
public class LookAtView : View
{
    private const string LOOKAT_LAYER = "LookAtLayer";

    private static readonly int lookatAround = Animator.HashOf("lookAt_around"), lookatWeight = Animator.HashOf("lookAt_weight");

    private Animator? anim;
    private int lookAtLayer = -1;
    private Vector3 lookDirCurrent = Vector3.UnitZ;
    private Vector3 lookDirVelocity;
    private Camera? targetCamera;
    private Transform? targetSelected;
    private float lookAtCameraAngle = 120, lookAtTargetAngle = 120;
    private float lookAtTargetRange2 = float.PositiveInfinity;

    /// <summary>A point at the height of the head, from which directions to targets are measured.</summary>
    [Stored] public Transform? lookFrom { get; set; }

    /// <summary>The approximate time to turn to a target, in seconds. Looking ahead again takes <see cref="resetSmoothTime"/>.</summary>
    [Stored] public float lookAtSmoothTime { get; set; } = 0.2f;
    [Stored] public float resetSmoothTime { get; set; } = 0.5f;

    /// <summary>Whether the camera shows the character in a close-up. Only then the character looks at the camera.</summary>
    [Exposed] public bool inCameraCloseShot { get; set; }

    public void SetAnimator(Animator? anim)
    {
        this.anim = anim;
        if (anim) lookAtLayer = anim.GetLayerIndex(LOOKAT_LAYER);
    }

    /// <summary>Sets the camera that the character looks at in close-ups.</summary>
    /// <param name="camera">Null to stop looking at the camera.</param>
    /// <param name="angle">The head only turns to a camera within this angle from straight ahead, in degrees.</param>
    /// <param name="range">Without effect.</param>
    [Exposed] public void SetLookAtCamera(Camera? camera, float angle, float range) => (targetCamera, lookAtCameraAngle) = (camera, angle);

    [Exposed]
    public void SetLookAtTarget(Transform? target, float angle, float range) => (targetSelected, lookAtTargetAngle, lookAtTargetRange2) = (target, angle, range * range);

    protected override void OnFrame()
    {
        if (!anim || lookAtLayer < 0 || !lookFrom) return;
        var lookTo = Choose(out float angleThreshold);
        var aim = lookTo is null ? Vector3.UnitZ : DirectionTo(lookTo, lookFrom.Position);
        bool looksAhead = lookTo is null || Mathx.Angle(aim, Vector3.UnitZ) >= angleThreshold;
        lookDirCurrent = Mathx.SmoothDamp(
            lookDirCurrent, looksAhead ? Vector3.UnitZ : aim, ref lookDirVelocity, looksAhead ? resetSmoothTime : lookAtSmoothTime, Time.DeltaTime);
        TurnHead();
        TurnEyes(lookTo);
    }

    private Transform? Choose(out float angleThreshold)
    {
        angleThreshold = lookAtCameraAngle;
        if (inCameraCloseShot && targetCamera) return targetCamera.Transform;
        angleThreshold = lookAtTargetAngle;
        return targetSelected && Vector3.DistanceSquared(targetSelected.Position, lookFrom!.Position) < lookAtTargetRange2 ? targetSelected : null;
    }

    /// <summary>Returns the direction to a target in the character's local space. It is horizontal, except in a close-up.</summary>
    private Vector3 DirectionTo(Transform lookTo, Vector3 from)
    {
        var way = Transform.InverseTransformDirection(Mathx.NormalizeOrZero(lookTo.Position - from));
        return inCameraCloseShot ? way : way with { Y = 0 };
    }

    /// <summary>
    /// Passes the look direction to the animator as two angles in degrees: in which direction the head turns (0 down, 90 left, 180 up, 270 right),
    /// and how far.
    /// </summary>
    private void TurnHead()
    {
        var aside = lookDirCurrent with { Z = 0 };
        float around = aside == Vector3.Zero ? 0 : Mathx.Angle(aside, -Vector3.UnitY);
        anim!.SetFloat(lookatAround, aside.X > 0 ? 360 - around : around);
        anim.SetFloat(lookatWeight, Mathx.Angle(lookDirCurrent, Vector3.UnitZ));
    }

    // ---- Eyes ------------------------------------------------------------------------------------------------

    /// <summary>The greatest rotation of the eyes up and down, and to each side, in degrees.</summary>
    private const float maxEyePitch = 20, maxEyeYaw = 8;

    /// <summary>The rotation speed of the eyes, in degrees per second.</summary>
    private const float eyeballRotateDelta = 80;

    /// <summary>The height of the point that the eyes look at, relative to their target, in metres.</summary>
    private const float eyeballPitchOffset = -0.15f;

    private (Transform Eye, Vector3 Angles)[] eyeballs = [];

    /// <summary>Sets the eyes that turn to a target. Their current rotation counts as looking ahead.</summary>
    /// <param name="eyes">The model that contains the eyes; null when there is none.</param>
    public void SetEyeballs(GameObject? eyes)
    {
        ResetEyeballLookAt();
        var renderers = new List<MeshRenderer>();
        if (eyes) eyes.GetComponentsInChildren(renderers);
        eyeballs = [.. renderers.Select(static renderer => renderer.Transform.Parent!).Select(static eye => (eye, eye.LocalEulerAngles))];
    }

    public void ResetEyeballLookAt()
    {
        foreach (var (eye, angles) in eyeballs)
            if (eye) eye.LocalEulerAngles = angles;
    }

    private void TurnEyes(Transform? lookTo)
    {
        if (!lookTo)
        {
            ResetEyeballLookAt();
            return;
        }

        foreach (var (eye, _) in eyeballs)
        {
            if (!eye) continue;
            var way = lookTo.Position - eye.Position + new Vector3(0, eyeballPitchOffset, 0);
            eye.Rotation = Mathx.RotateTowards(eye.Rotation, Mathx.LookRotation(way), eyeballRotateDelta * Time.DeltaTime);
            var angles = eye.LocalEulerAngles;
            angles.X = angles.X < 180 ? Math.Clamp(angles.X, -1, maxEyePitch) : Math.Clamp(angles.X, 360 - maxEyePitch, 361);
            angles.Y = Math.Clamp(angles.Y, 180 - maxEyeYaw, 180 + maxEyeYaw);
            eye.LocalEulerAngles = angles;
        }
    }
}
