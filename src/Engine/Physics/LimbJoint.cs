using Jitter2.Dynamics.Constraints;

namespace Engine.Physics;

/// <summary>A ragdoll joint: connects a rigid body to another one at a point, with limits for swing and twist.</summary>
/// <remarks>The next physics step connects the bodies. Changes of the properties after that take effect when the joint is enabled again.</remarks>
public sealed class LimbJoint : Behaviour
{
    private BallSocket? socket;
    private Quaternion restRotation;
    private bool hasRest;

    /// <summary>The body to which the joint attaches the rigid body on this object. Without it the joint does nothing.</summary>
    [Stored] public RigidBody? ConnectedBody { get; set; }

    /// <summary>The point at which the joint connects the two bodies, in this object's local space.</summary>
    [Stored] public Vector3 Anchor { get; set; }

    /// <summary>The direction of the limb, in this object's local space.</summary>
    [Stored] public Vector3 Axis { get; set; } = Vector3.UnitY;

    /// <summary>Maximum angle between the limb and its rest direction, in degrees.</summary>
    [Stored] public float SwingLimit { get; set; } = 40;

    /// <summary>Maximum rotation of the limb about its own axis in either direction, in degrees.</summary>
    [Stored] public float TwistLimit { get; set; } = 20;

    protected internal override void OnEnable()
    {
        RememberRest();
        Dynamics.Add(this);
    }

    protected internal override void OnDisable()
    {
        Dynamics.Remove(this);
        if (GetComponent<RigidBody>().OrNull() is { } body) body.JoinedTo = null;
        if (socket is not { IsValid: true }) return;
        foreach (var constraint in socket.Body2.Constraints.ToArray())
            if (ReferenceEquals(constraint.Tag, this)) Dynamics.Solver.Remove(constraint);
        socket = null;
    }

    /// <summary>Stores the current rotation between the two bodies as the rest pose. The joint does this itself the first time.</summary>
    /// <param name="anew">Whether to replace a rest pose that is already stored.</param>
    public void RememberRest(bool anew = false)
    {
        if ((hasRest && !anew) || ConnectedBody.OrNull() is not { } other) return;
        restRotation = Quaternion.Conjugate(other.Transform.Rotation) * Transform.Rotation;
        hasRest = true;
    }

    /// <summary>Creates the solver's constraints if there are none. Disabling the joint or one of the bodies removes them.</summary>
    internal void Connect()
    {
        if (socket is { IsValid: true }) return;
        var body = GetComponent<RigidBody>().OrNull();
        var other = ConnectedBody.OrNull();
        if (body?.Solver is not { } limb || other?.Solver is not { } trunk) return;

        RememberRest();
        body.JoinedTo = other;
        socket = Dynamics.Solver.CreateConstraint<BallSocket>(trunk, limb);
        socket.Initialize(Transform.TransformPoint(Anchor).ToJitter());
        socket.Tag = this;

        var atRest = Vector3.Transform(Axis, other.Transform.Rotation * restRotation).ToJitter();
        var now = Transform.TransformDirection(Axis).ToJitter();
        var swing = Dynamics.Solver.CreateConstraint<ConeLimit>(trunk, limb);
        swing.Initialize(atRest, now, AngularLimit.FromDegree(0, Math.Clamp(SwingLimit, 1, 179)));
        swing.Tag = this;
        var twist = Dynamics.Solver.CreateConstraint<TwistAngle>(trunk, limb);
        twist.Initialize(atRest, now, AngularLimit.FromDegree(-TwistLimit, TwistLimit));
        twist.Tag = this;
    }
}
