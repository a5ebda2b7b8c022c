namespace Addons.Ragdoll;

/// <summary>A bone that gets a body, and how it may move against the one above it.</summary>
[Record]
public sealed class RagdollBone
{
    public Transform? Bone;

    /// <summary>How thick the limb is.</summary>
    public float Radius = 0.08f;

    /// <summary>How many degrees it may lean away from its pose at rest.</summary>
    public float SwingLimit = 45;

    /// <summary>How many degrees it may turn about itself, either way.</summary>
    public float TwistLimit = 25;
}
