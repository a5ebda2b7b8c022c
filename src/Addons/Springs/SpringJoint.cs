namespace Addons.Springs;

/// <summary>The parameters of one simulation step, shared by all joints.</summary>
/// <param name="Movement">The movement of the character during the step, in world space.</param>
/// <param name="Progress">The fraction of the frame's movement that is complete at the end of the step.</param>
/// <param name="Duration">The duration in sixtieths of a second, the unit of the settings.</param>
/// <param name="Lengthening">The duration relative to that of the previous step.</param>
/// <param name="Force">The acceleration by gravity and <see cref="SpringBone.Force"/>.</param>
internal readonly record struct SpringStep(Vector3 Movement, float Progress, float Duration, float Lengthening, Vector3 Force);

/// <summary>A simulated joint of a spring bone chain.</summary>
internal sealed class SpringJoint
{
    private readonly Transform? bone;
    private readonly SpringJoint? parent;
    private readonly Vector3 restPosition;
    private readonly Quaternion restRotation;
    private Vector3 lastPosition;
    private Vector3 posePosition, lastPosePosition;

    /// <summary>The position of the animated pose at the end of the current step.</summary>
    private Vector3 target;
    private int children;
    private float damping, elasticity, stiffness, inertia, radius;

    public SpringJoint(Transform bone, SpringJoint? parent, float distanceFromRoot)
    {
        this.bone = bone;
        this.parent = parent;
        (restPosition, restRotation) = (bone.LocalPosition, bone.LocalRotation);
        DistanceFromRoot = distanceFromRoot;
        if (parent is not null) parent.children++;
    }

    /// <summary>Creates the virtual end of a chain's last bone.</summary>
    /// <param name="parent">The joint of the last bone.</param>
    /// <param name="position">The position of the virtual end, in the space of the last bone.</param>
    public SpringJoint(SpringJoint parent, Vector3 position, float distanceFromRoot)
    {
        this.parent = parent;
        restPosition = position;
        DistanceFromRoot = distanceFromRoot;
        parent.children++;
    }

    public Transform? Bone => bone;

    /// <summary>The simulated position in world space.</summary>
    public Vector3 Position { get; private set; }

    /// <summary>The distance from the root along the chain, in the rest pose.</summary>
    public float DistanceFromRoot { get; }

    /// <summary>Sets the parameters of the joint from the settings and their curves.</summary>
    /// <param name="share">The distance from the root, as a fraction of the longest chain's length.</param>
    public void Tune(SpringBone settings, float share)
    {
        damping = At(settings.Damping, settings.DampingOverChain);
        elasticity = At(settings.Elasticity, settings.ElasticityOverChain);
        stiffness = At(settings.Stiffness, settings.StiffnessOverChain);
        inertia = At(settings.Inertia, settings.InertiaOverChain);
        radius = settings.Radius * (settings.RadiusOverChain.Length > 0 ? settings.RadiusOverChain.Evaluate(share) : 1);

        float At(float value, AnimationCurve curve) => Math.Clamp(value * (curve.Length > 0 ? curve.Evaluate(share) : 1), 0, 1);
    }

    /// <summary>Restores the pose that the bone had when the joint was created.</summary>
    public void RestoreRestPose()
    {
        if (!bone) return;
        bone.LocalPosition = restPosition;
        bone.LocalRotation = restRotation;
    }

    /// <summary>Stores the animated position of the bone, before the simulation changes it.</summary>
    public void TakePose()
    {
        lastPosePosition = posePosition;
        posePosition = bone ? bone.Position : parent!.bone!.TransformPoint(restPosition);
    }

    /// <summary>Resets the joint to the animated pose, without velocity.</summary>
    public void ResetToPose()
    {
        TakePose();
        Position = lastPosition = lastPosePosition = posePosition;
    }

    public void Swing(in SpringStep step, List<SpringBody> bodies, FreezeAxis frozen)
    {
        target = Vector3.Lerp(lastPosePosition, posePosition, step.Progress);
        if (parent is null)
        {
            Position = target;
            return;
        }

        var speed = (Position - lastPosition) * step.Lengthening;
        var carried = step.Movement * inertia;
        lastPosition = Position + carried;
        Position += carried + (speed * MathF.Pow(1 - damping, step.Duration)) + (step.Force * (step.Duration * step.Duration));

        // The animated pose relative to the simulated position of the parent.
        var way = target - parent.target;
        var rest = parent.Position + way;
        // The pull also becomes speed for the following steps, so it is an acceleration: it grows with the squared duration.
        Position += (rest - Position) * (1 - MathF.Pow(1 - elasticity, step.Duration * step.Duration));
        float length = way.Length();
        Position = Near(Position, rest, 2 * length * (1 - stiffness));
        foreach (var body in bodies)
            if (body) Position = body.KeepOut(Position, radius);
        if (frozen != FreezeAxis.None) Position -= parent.AxisOf(frozen) * Vector3.Dot(Position - parent.Position, parent.AxisOf(frozen));
        Position = parent.Position + (Mathx.NormalizeOrZero(Position - parent.Position) * length);
    }

    /// <summary>Moves the bone to the simulated position. Rotates the parent bone towards it, unless that has several simulated children.</summary>
    public void Apply()
    {
        if (parent is null) return;
        if (parent.children == 1 && parent.bone)
        {
            var before = parent.bone.TransformVector(restPosition);
            parent.bone.Rotation = Quaternion.Normalize(Mathx.FromToRotation(before, Position - parent.Position) * parent.bone.Rotation);
        }

        if (bone) bone.Position = Position;
    }

    private Vector3 AxisOf(FreezeAxis axis) => axis switch
    {
        FreezeAxis.X => bone!.Right,
        FreezeAxis.Y => bone!.Up,
        _ => bone!.Forward,
    };

    private static Vector3 Near(Vector3 position, Vector3 target, float maxDistance)
    {
        var way = position - target;
        float length = way.Length();
        return length <= maxDistance ? position : target + (way * (maxDistance / length));
    }
}
