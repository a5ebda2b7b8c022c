using Engine.Physics;

namespace Addons.Ragdoll;

/// <summary>The body of one bone: a capsule along it, hung on the body above.</summary>
public sealed class RagdollMuscle
{
    /// <summary>Of flesh, in kilograms per cubic unit.</summary>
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

        // Measures are taken in the world, while colliders count in the scale of their object.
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

    /// <summary>Named like the bone.</summary>
    public RigidBody Body { get; }

    /// <summary>From the start of the bone to its end, when the rig was built.</summary>
    internal Vector3 Direction { get; }

    internal void Switch(bool on, bool falls)
    {
        Body.IsKinematic = !falls;
        Body.GameObject.SetActive(on);

        // Both poses are the present one.
        RememberStep();
        RememberStep();
    }

    internal void FollowBone() => Body.Transform.SetPositionAndRotation(Bone.Position, Quaternion.Normalize(Bone.Rotation * turn));

    /// <summary>Keeps the poses of the last two steps, between which the bone is shown.</summary>
    internal void RememberStep()
    {
        (lastPosition, lastRotation) = (position, rotation);
        (position, rotation) = (Body.Transform.Position, Body.Transform.Rotation);
    }

    /// <summary>Turns the bone like its body. Only the uppermost is moved too, so that no limb is ever stretched.</summary>
    internal void MoveBone()
    {
        if (isTop) Bone.Position = Vector3.Lerp(lastPosition, position, Time.StepFraction);
        Bone.Rotation = Quaternion.Normalize(Quaternion.Slerp(lastRotation, rotation, Time.StepFraction) * Quaternion.Conjugate(turn));
    }

    internal void RememberPose() => (posePosition, poseRotation) = (Bone.LocalPosition, Bone.LocalRotation);

    internal void RestorePose() => (Bone.LocalPosition, Bone.LocalRotation) = (posePosition, poseRotation);
}
