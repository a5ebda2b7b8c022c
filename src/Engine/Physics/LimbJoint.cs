using Jitter2.Dynamics.Constraints;

namespace Engine.Physics;

/// <summary>Hangs a body on another by a point, as an arm hangs on a shoulder: it may swing and twist within limits.</summary>
public sealed class LimbJoint : Behaviour
{
    private BallSocket? socket;
    private Quaternion restRotation;
    private bool hasRest;

    /// <summary>The body that this one hangs on.</summary>
    [Stored] public RigidBody? ConnectedBody { get; set; }

    /// <summary>The point that both share, seen from this object.</summary>
    [Stored] public Vector3 Anchor { get; set; }

    /// <summary>The direction of the limb, seen from this object.</summary>
    [Stored] public Vector3 Axis { get; set; } = Vector3.UnitY;

    /// <summary>How many degrees the limb may lean away from its direction at rest.</summary>
    [Stored] public float SwingLimit { get; set; } = 40;

    /// <summary>How many degrees the limb may turn about itself, either way.</summary>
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

    /// <summary>Takes the present pose of both bodies as the one at rest. The first time the joint is enabled does so too.</summary>
    public void RememberRest(bool anew = false)
    {
        if ((hasRest && !anew) || ConnectedBody.OrNull() is not { } other) return;
        restRotation = Quaternion.Conjugate(other.Transform.Rotation) * Transform.Rotation;
        hasRest = true;
    }

    /// <summary>Makes the connection, anew whenever one of the bodies had left.</summary>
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
