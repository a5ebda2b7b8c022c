namespace Addons.Springs;

/// <summary>The parameters of one simulation step, shared by all joints.</summary>
/// <param name="Way">The movement of the character during the step, in world space.</param>
/// <param name="Length">The duration in sixtieths of a second, the unit of the settings.</param>
internal readonly record struct SpringStep(Vector3 Way, float Length, Vector3 Force);

/// <summary>A simulated joint of a spring bone chain.</summary>
internal sealed class SpringJoint
{
    private readonly Transform? bone;
    private readonly SpringJoint? parent;
    private readonly Vector3 restPlace;
    private readonly Quaternion restTurn;
    private Vector3 lastPlace;
    private Vector3 posePlace;
    private int children;
    private float damping, elasticity, stiffness, inertia, radius;

    public SpringJoint(Transform bone, SpringJoint? parent, float way)
    {
        this.bone = bone;
        this.parent = parent;
        (restPlace, restTurn) = (bone.LocalPosition, bone.LocalRotation);
        Way = way;
        if (parent is not null) parent.children++;
    }

    /// <summary>Creates the virtual end of a chain's last bone.</summary>
    public SpringJoint(SpringJoint parent, Vector3 place, float way)
    {
        this.parent = parent;
        restPlace = place;
        Way = way;
        parent.children++;
    }

    public Transform? Bone => bone;

    /// <summary>The simulated position in world space.</summary>
    public Vector3 Place { get; private set; }

    /// <summary>The distance from the root along the chain, in the rest pose.</summary>
    public float Way { get; }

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
    public void Relax()
    {
        if (!bone) return;
        bone.LocalPosition = restPlace;
        bone.LocalRotation = restTurn;
    }

    /// <summary>Stores the animated position of the bone, before the simulation changes it.</summary>
    public void TakePose() => posePlace = bone ? bone.Position : parent!.bone!.TransformPoint(restPlace);

    /// <summary>Resets the joint to the animated pose, without velocity.</summary>
    public void Settle()
    {
        TakePose();
        Place = lastPlace = posePlace;
    }

    public void Swing(in SpringStep step, List<SpringBody> bodies, FreezeAxis frozen)
    {
        if (parent is null)
        {
            Place = posePlace;
            return;
        }

        var speed = Place - lastPlace;
        var carried = step.Way * inertia;
        lastPlace = Place + carried;
        Place += carried + (speed * MathF.Pow(1 - damping, step.Length)) + (step.Force * (step.Length * step.Length));

        // The animated pose relative to the simulated position of the parent.
        var way = posePlace - parent.posePlace;
        var target = parent.Place + way;
        Place += (target - Place) * (1 - MathF.Pow(1 - elasticity, step.Length));
        float length = way.Length();
        Place = Near(Place, target, 2 * length * (1 - stiffness));
        foreach (var body in bodies)
            if (body) Place = body.KeepOut(Place, radius);
        if (frozen != FreezeAxis.None) Place -= parent.AxisOf(frozen) * Vector3.Dot(Place - parent.Place, parent.AxisOf(frozen));
        Place = parent.Place + (Mathx.NormalizeOrZero(Place - parent.Place) * length);
    }

    /// <summary>Moves the bone to the simulated position, and rotates its parent towards it unless that has several simulated children.</summary>
    public void Apply()
    {
        if (parent is null) return;
        if (parent.children == 1 && parent.bone)
        {
            var before = parent.bone.TransformVector(restPlace);
            parent.bone.Rotation = Quaternion.Normalize(Mathx.FromToRotation(before, Place - parent.Place) * parent.bone.Rotation);
        }

        if (bone) bone.Position = Place;
    }

    private Vector3 AxisOf(FreezeAxis axis) => axis switch
    {
        FreezeAxis.X => bone!.Right,
        FreezeAxis.Y => bone!.Up,
        _ => bone!.Forward,
    };

    private static Vector3 Near(Vector3 place, Vector3 target, float most)
    {
        var way = place - target;
        float length = way.Length();
        return length <= most ? place : target + (way * (most / length));
    }
}
