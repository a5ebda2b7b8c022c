using Engine.Animation;

namespace Addons.Springs;

/// <summary>The axis along which a spring bone does not swing. The numbers are stored.</summary>
public enum FreezeAxis
{
    None = 0,
    X = 1,
    Y = 2,
    Z = 3,
}

/// <summary>Lets hair, cloaks and tails swing behind the movement of what they hang on.</summary>
/// <remarks>Clips may pose the bones as well: they then swing about that pose.</remarks>
public class SpringBone : Behaviour
{
    /// <summary>Who moves farther than this in one frame did not go, but was put there.</summary>
    private const float Jump = 1.5f;

    private readonly List<SpringJoint> joints = [];
    private readonly List<SpringBody> bodies = [];
    private Transform figure = null!;
    private Vector3 lastPlace;
    private Vector3 restGravity;
    private bool isFar;

    /// <summary>The bone above those that swing.</summary>
    [Stored] public Transform? Root { get; set; }

    /// <summary>Whether all chains below the root swing, or only the first.</summary>
    [Stored] public bool IncludesChildren { get; set; } = true;

    /// <summary>Steps a second.</summary>
    [Stored] public float UpdateRate { get; set; } = 60;

    // Each from 0 to 1, with a curve that shares it out from the root (0) to the end (1) of a chain.

    /// <summary>How much of the swing is lost at each step.</summary>
    [Stored] public float Damping { get; set; } = 0.1f;
    [Stored] public AnimationCurve DampingOverChain { get; set; } = new();

    /// <summary>How strongly the pose at rest pulls.</summary>
    [Stored] public float Elasticity { get; set; } = 0.1f;
    [Stored] public AnimationCurve ElasticityOverChain { get; set; } = new();

    /// <summary>How near to the pose at rest the bones always stay.</summary>
    [Stored] public float Stiffness { get; set; } = 0.1f;
    [Stored] public AnimationCurve StiffnessOverChain { get; set; } = new();

    /// <summary>How much of the figure's own way the bones go along without swinging.</summary>
    [Stored] public float Inertia { get; set; }
    [Stored] public AnimationCurve InertiaOverChain { get; set; } = new();

    /// <summary>How far the bones keep from every <see cref="SpringBody"/> of the figure.</summary>
    [Stored] public float Radius { get; set; }
    [Stored] public AnimationCurve RadiusOverChain { get; set; } = new();

    /// <summary>Adds an end to the last bone of a chain, as a share of that bone's length, so that it swings too.</summary>
    [Stored] public float EndLength { get; set; }

    /// <summary>The same, as a place seen from the last bone.</summary>
    [Stored] public Vector3 EndOffset { get; set; }

    /// <summary>Pulls only as far as the bones leave their pose at rest, which hangs already.</summary>
    [Stored] public Vector3 Gravity { get; set; }

    /// <summary>Pulls always, like wind.</summary>
    [Stored] public Vector3 Force { get; set; }

    /// <summary>Bones that stay as they are, with all below them.</summary>
    [Stored] public List<Transform> Excluded { get; set; } = [];

    [Stored] public FreezeAxis FreezeAxis { get; set; }

    /// <summary>Rests while it is farther than <see cref="Distance"/> from the <see cref="Reference"/>.</summary>
    [Stored] public bool StopsWhenFar { get; set; }
    [Stored] public Transform? Reference { get; set; }
    [Stored] public float Distance { get; set; } = 20;

    /// <summary>Lets all bones start again from their present pose.</summary>
    public void ResetToPose()
    {
        foreach (var joint in joints) joint.Settle();
        lastPlace = figure.Position;
    }

    protected override void OnEnable()
    {
        Build();
        ResetToPose();
    }

    protected override void OnDisable() => Relax();

    /// <summary>Takes the swing back, so that clips and the next swing begin with the pose at rest.</summary>
    protected override void OnFrame() => Relax();

    protected override void OnLateFrame()
    {
        bool wasFar = isFar;
        isFar = StopsWhenFar && Reference && Vector3.Distance(Reference.Position, Transform.Position) > Distance;
        if (isFar || !Root || joints.Count == 0) return;

        var way = figure.Position - lastPlace;
        lastPlace = figure.Position;
        // While time stands still nobody goes at all.
        if (wasFar || way.Length() > (Time.DeltaTime > 0 ? Jump : 0)) ResetToPose();
        foreach (var joint in joints) joint.TakePose();
        if (Time.DeltaTime > 0) Swing(way);
        foreach (var joint in joints) joint.Apply();
    }

    private void Swing(Vector3 way)
    {
        int steps = UpdateRate <= 0 ? 1 : Math.Clamp((int)MathF.Round(Time.DeltaTime * UpdateRate), 1, 4);
        var step = new SpringStep(way / steps, Time.DeltaTime * 60 / steps, Force + FindPull());
        for (int i = 0; i < steps; i++)
            foreach (var joint in joints) joint.Swing(step, bodies, FreezeAxis);
    }

    /// <summary>What gravity does beyond holding the pose at rest as it is.</summary>
    private Vector3 FindPull()
    {
        var down = Mathx.NormalizeOrZero(Gravity);
        return Gravity - (down * MathF.Max(Vector3.Dot(Root!.TransformDirection(restGravity), down), 0));
    }

    private void Relax()
    {
        foreach (var joint in joints) joint.Relax();
    }

    private void Build()
    {
        Relax();
        joints.Clear();
        bodies.Clear();
        figure = GetComponentInParent<Animator>().OrNull()?.Transform ?? Transform;
        if (!Root || Excluded.Contains(Root)) return;
        figure.GetComponentsInChildren(bodies);
        restGravity = Root.InverseTransformDirection(Gravity);
        Add(Root, null, 0);
        float longest = joints.Max(static joint => joint.Way);
        foreach (var joint in joints) joint.Tune(this, longest > 0 ? joint.Way / longest : 0);
    }

    private void Add(Transform bone, SpringJoint? parent, float way)
    {
        if (Excluded.Contains(bone)) return;
        if (parent is not null) way += Vector3.Distance(parent.Bone!.Position, bone.Position);
        var joint = new SpringJoint(bone, parent, way);
        joints.Add(joint);
        int children = IncludesChildren ? bone.ChildCount : Math.Min(bone.ChildCount, 1);
        for (int i = 0; i < children; i++) Add(bone.GetChild(i), joint, way);
        if (bone.ChildCount == 0 && parent is not null && FindEnd(bone, parent) is { } end) joints.Add(new SpringJoint(joint, end, way + end.Length()));
    }

    private Vector3? FindEnd(Transform bone, SpringJoint parent)
    {
        if (EndLength > 0) return bone.InverseTransformPoint(bone.Position + ((bone.Position - parent.Bone!.Position) * EndLength));
        return EndOffset != Vector3.Zero ? EndOffset : null;
    }
}
