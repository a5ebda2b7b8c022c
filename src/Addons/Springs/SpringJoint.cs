namespace Addons.Springs;

/// <summary>What holds for all joints in one step.</summary>
/// <param name="Way">How far the figure has gone.</param>
/// <param name="Length">In sixtieths of a second, for which the settings are meant.</param>
internal readonly record struct SpringStep(Vector3 Way, float Length, Vector3 Force);

/// <summary>A joint that swings behind its place in the figure's pose.</summary>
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

    /// <summary>The end of a chain's last bone, where there is no bone.</summary>
    public SpringJoint(SpringJoint parent, Vector3 place, float way)
    {
        this.parent = parent;
        restPlace = place;
        Way = way;
        parent.children++;
    }

    public Transform? Bone => bone;

    /// <summary>Where it is in the world.</summary>
    public Vector3 Place { get; private set; }

    /// <summary>How far down the chain it is at rest.</summary>
    public float Way { get; }

    /// <param name="share">How far down the chain it is, 0 to 1.</param>
    public void Tune(SpringBone settings, float share)
    {
        damping = At(settings.Damping, settings.DampingOverChain);
        elasticity = At(settings.Elasticity, settings.ElasticityOverChain);
        stiffness = At(settings.Stiffness, settings.StiffnessOverChain);
        inertia = At(settings.Inertia, settings.InertiaOverChain);
        radius = settings.Radius * (settings.RadiusOverChain.Length > 0 ? settings.RadiusOverChain.Evaluate(share) : 1);

        float At(float value, AnimationCurve curve) => Math.Clamp(value * (curve.Length > 0 ? curve.Evaluate(share) : 1), 0, 1);
    }

    /// <summary>Puts the bone back to where it is at rest.</summary>
    public void Relax()
    {
        if (!bone) return;
        bone.LocalPosition = restPlace;
        bone.LocalRotation = restTurn;
    }

    /// <summary>Looks where the figure's pose would have it.</summary>
    public void TakePose() => posePlace = bone ? bone.Position : parent!.bone!.TransformPoint(restPlace);

    /// <summary>Comes to rest in the pose.</summary>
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

        // The pose as it would hang from where the parent has swung to.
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

    /// <summary>Turns the parent's bone towards here, unless it has several children to point at.</summary>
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
