namespace Addons.Ragdoll;

/// <summary>Settings of a bone that is simulated by a rigid body: its size, and the limits of its joint to the parent.</summary>
[Record]
public sealed class RagdollBone
{
    public Transform? Bone;

    /// <summary>The radius of the limb's capsule, in metres.</summary>
    public float Radius = 0.08f;

    /// <summary>Maximum angle between the bone and its rest direction, in degrees.</summary>
    public float SwingLimit = 45;

    /// <summary>Maximum twist about the bone's own axis in either direction, in degrees.</summary>
    public float TwistLimit = 25;
}
