using Engine.Animation;

namespace Addons.Springs;

/// <summary>The local axis of the parent bone along which a spring bone does not swing. The numbers are stored.</summary>
public enum FreezeAxis
{
    None = 0,
    X = 1,
    Y = 2,
    Z = 3,
}

/// <summary>Secondary motion of hair, cloaks and tails: their bones swing behind the movement of the character.</summary>
/// <remarks>If a clip also animates the bones, they swing about the animated pose.</remarks>
public class SpringBone : Behaviour
{
    /// <summary>In metres. A longer movement of the character in one frame is a teleport, which resets the bones to their pose.</summary>
    private const float TeleportDistance = 1.5f;

    private readonly List<SpringJoint> joints = [];
    private readonly List<SpringBody> bodies = [];
    private Transform character = null!;
    private Vector3 lastPosition;
    private Vector3 restGravity;
    private float lastStepDuration;
    private bool isFar;

    /// <summary>The first bone of all chains. It keeps its position, and the bones below it swing.</summary>
    [Stored] public Transform? Root { get; set; }

    /// <summary>Whether all children of each bone swing, or only the first.</summary>
    [Stored] public bool IncludesChildren { get; set; } = true;

    /// <summary>Simulation steps per second. Each frame has at least 1 step and at most 4.</summary>
    [Stored] public float UpdateRate { get; set; } = 60;

    // Each from 0 to 1, except for the radius, and scaled by a curve from the root (0) to the end (1) of the longest chain.

    /// <summary>Fraction of the velocity that is lost in a sixtieth of a second.</summary>
    [Stored] public float Damping { get; set; } = 0.1f;
    [Stored] public AnimationCurve DampingOverChain { get; set; } = new();

    /// <summary>Fraction of the distance to the rest pose by which the bones return in a sixtieth of a second.</summary>
    [Stored] public float Elasticity { get; set; } = 0.1f;
    [Stored] public AnimationCurve ElasticityOverChain { get; set; } = new();

    /// <summary>Limits how far the bones can leave the rest pose: 0 sets no limit; at 1, only a <see cref="SpringBody"/> moves them.</summary>
    [Stored] public float Stiffness { get; set; } = 0.1f;
    [Stored] public AnimationCurve StiffnessOverChain { get; set; } = new();

    /// <summary>Fraction of the character's movement that the bones follow without swinging.</summary>
    [Stored] public float Inertia { get; set; }
    [Stored] public AnimationCurve InertiaOverChain { get; set; } = new();

    /// <summary>Minimum distance of the bones to the surface of each <see cref="SpringBody"/> of the character, in metres.</summary>
    [Stored] public float Radius { get; set; }
    [Stored] public AnimationCurve RadiusOverChain { get; set; } = new();

    /// <summary>
    /// The length of a virtual bone at the end of each chain, as a fraction of the last bone's length. Without a virtual bone, the last bone
    /// keeps its rotation relative to its parent.
    /// </summary>
    [Stored] public float EndLength { get; set; }

    /// <summary>The end of the virtual bone in the space of the last bone, if <see cref="EndLength"/> is 0; (0, 0, 0) for no virtual bone.</summary>
    [Stored] public Vector3 EndOffset { get; set; }

    /// <summary>
    /// Gravity in world space, in metres per squared sixtieth of a second. Only acts when the root is tilted, since the initial pose already
    /// includes it.
    /// </summary>
    [Stored] public Vector3 Gravity { get; set; }

    /// <summary>A constant acceleration in world space, such as by wind, in the unit of <see cref="Gravity"/>.</summary>
    [Stored] public Vector3 Force { get; set; }

    /// <summary>Bones that don't swing, and neither do their children.</summary>
    [Stored] public List<Transform> Excluded { get; set; } = [];

    [Stored] public FreezeAxis FreezeAxis { get; set; }

    /// <summary>
    /// Whether the simulation pauses while the object is more than <see cref="Distance"/> metres from the <see cref="Reference"/>. Without a
    /// reference it never does.
    /// </summary>
    [Stored] public bool StopsWhenFar { get; set; }
    [Stored] public Transform? Reference { get; set; }
    [Stored] public float Distance { get; set; } = 20;

    /// <summary>Restarts the simulation from the current pose, without velocity.</summary>
    public void ResetToPose()
    {
        foreach (var joint in joints) joint.ResetToPose();
        lastPosition = character.Position;
    }

    protected override void OnEnable()
    {
        Build();
        ResetToPose();
    }

    protected override void OnDisable() => Relax();

    /// <summary>Restores the rest pose, so that clips and the next simulation start from it.</summary>
    protected override void OnFrame() => Relax();

    protected override void OnLateFrame()
    {
        bool wasFar = isFar;
        isFar = StopsWhenFar && Reference && Vector3.Distance(Reference.Position, Transform.Position) > Distance;
        if (isFar || !Root || joints.Count == 0) return;

        var way = character.Position - lastPosition;
        lastPosition = character.Position;
        // While the game is paused nothing moves by itself, so any movement is a teleport.
        if (wasFar || way.Length() > (Time.DeltaTime > 0 ? TeleportDistance : 0))
        {
            ResetToPose();
            way = Vector3.Zero;
        }

        foreach (var joint in joints) joint.TakePose();
        if (Time.DeltaTime > 0) Swing(way);
        foreach (var joint in joints) joint.Apply();
    }

    private void Swing(Vector3 way)
    {
        int steps = UpdateRate <= 0 ? 1 : Math.Clamp((int)MathF.Round(Time.DeltaTime * UpdateRate), 1, 4);
        float duration = Time.DeltaTime * 60 / steps;
        var force = Force + FindActiveGravity();
        for (int i = 1; i <= steps; i++)
        {
            var step = new SpringStep(way / steps, i / (float)steps, duration, lastStepDuration > 0 ? duration / lastStepDuration : 1, force);
            foreach (var joint in joints) joint.Swing(step, bodies, FreezeAxis);
            lastStepDuration = duration;
        }
    }

    /// <summary>Returns the part of gravity that isn't already included in the rest pose.</summary>
    private Vector3 FindActiveGravity()
    {
        var down = Mathx.NormalizeOrZero(Gravity);
        return Gravity - (down * MathF.Max(Vector3.Dot(Root!.TransformDirection(restGravity), down), 0));
    }

    private void Relax()
    {
        foreach (var joint in joints) joint.RestoreRestPose();
    }

    private void Build()
    {
        Relax();
        joints.Clear();
        bodies.Clear();
        character = GetComponentInParent<Animator>().OrNull()?.Transform ?? Transform;
        if (!Root || Excluded.Contains(Root)) return;
        character.GetComponentsInChildren(bodies);
        restGravity = Root.InverseTransformDirection(Gravity);
        Add(Root, null, 0);
        float longest = joints.Max(static joint => joint.DistanceFromRoot);
        foreach (var joint in joints) joint.Tune(this, longest > 0 ? joint.DistanceFromRoot / longest : 0);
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
