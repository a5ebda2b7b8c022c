using Engine.Physics;

namespace Addons.Ragdoll;

/// <summary>The rigid body of one bone: a capsule along the bone, connected by a joint to the body of the nearest simulated bone above it.</summary>
public sealed class RagdollMuscle
{
    /// <summary>The density of a body, in kilograms per cubic metre.</summary>
    private const float Density = 1000;

    private static int lastGroup;

    private readonly Quaternion turn;
    private readonly bool isTop;
    private Vector3 position, lastPosition;
    private Quaternion rotation, lastRotation;
    private Vector3 posePosition;
    private Quaternion poseRotation;

    internal RagdollMuscle(RagdollBone bone, RagdollMuscle? parent, Vector3 end, Transform root)
    {
        Bone = bone.Bone!;
        isTop = parent is null;
        var way = end - Bone.Position;
        Direction = way.LengthSquared() > 1e-8f ? Vector3.Normalize(way) : Bone.Up;

        var limb = new GameObject(Bone.GameObject.Name) { Layer = root.GameObject.Layer };
        limb.SetActive(false);
        limb.Transform.SetPositionAndRotation(Bone.Position, Mathx.FromToRotation(Vector3.UnitY, Direction));
        limb.Transform.SetParent(root);
        turn = Quaternion.Conjugate(Bone.Rotation) * limb.Transform.Rotation;

        // Lengths are measured in world space, while the size of a collider is scaled with its object.
        float scale = MathF.Max(MathF.Abs(limb.Transform.WorldScale.Y), 1e-4f);
        float length = way.Length();
        var capsule = limb.AddComponent<CapsuleCollider>();
        capsule.Radius = bone.Radius / scale;
        capsule.Height = MathF.Max(length, bone.Radius * 2) / scale;
        capsule.Center = new Vector3(0, length / 2 / scale, 0);

        Body = limb.AddComponent<RigidBody>();
        Body.Mass = Density * MathF.PI * bone.Radius * bone.Radius * MathF.Max(length, bone.Radius * 2);
        Body.Group = parent is null ? ++lastGroup : parent.Body.Group;
        if (parent is null) return;
        var joint = limb.AddComponent<LimbJoint>();
        joint.ConnectedBody = parent.Body;
        joint.SwingLimit = bone.SwingLimit;
        joint.TwistLimit = bone.TwistLimit;
        joint.RememberRest();
    }

    public Transform Bone { get; }

    /// <summary>The rigid body. Its object is named like the bone.</summary>
    public RigidBody Body { get; }

    /// <summary>The direction in world space from the start of the bone to its end, when the rig was built.</summary>
    internal Vector3 Direction { get; }

    internal void Switch(bool on, bool falls)
    {
        Body.IsKinematic = !falls;
        Body.GameObject.SetActive(on);

        // Both poses are set to the current one, so that nothing is interpolated from an old one.
        RememberStep();
        RememberStep();
    }

    internal void FollowBone() => Body.Transform.SetPositionAndRotation(Bone.Position, Quaternion.Normalize(Bone.Rotation * turn));

    /// <summary>Stores the body's pose after a physics step. Frames interpolate the bone between the last two poses.</summary>
    internal void RememberStep()
    {
        (lastPosition, lastRotation) = (position, rotation);
        (position, rotation) = (Body.Transform.Position, Body.Transform.Rotation);
    }

    /// <summary>Rotates the bone like its body, interpolated between physics steps. The topmost bone is also moved.</summary>
    internal void MoveBone()
    {
        // Moving the other bones would stretch the limbs.
        if (isTop) Bone.Position = Vector3.Lerp(lastPosition, position, Time.StepFraction);
        Bone.Rotation = Quaternion.Normalize(Quaternion.Slerp(lastRotation, rotation, Time.StepFraction) * Quaternion.Conjugate(turn));
    }

    internal void RememberPose() => (posePosition, poseRotation) = (Bone.LocalPosition, Bone.LocalRotation);

    internal void RestorePose() => (Bone.LocalPosition, Bone.LocalRotation) = (posePosition, poseRotation);
}
