using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;
using SolverBody = Jitter2.Dynamics.RigidBody;

namespace Engine.Physics;

/// <summary>Lets an object fall, be pushed and be thrown. Its colliders are those on it and below it, down to the next body.</summary>
public sealed class RigidBody : Behaviour
{
    private static readonly List<Collider> colliders = [];

    private Vector3 velocity;
    private Vector3 angularVelocity;
    private Vector3 centerOfMass;
    private Vector3 writtenPosition;
    private Quaternion writtenRotation;
    private bool moved;
    private bool stale;

    /// <summary>In kilograms; spread over the colliders by their size.</summary>
    [Stored] public float Mass { get; set => Change(ref field, value); } = 1;

    [Stored] public bool UseGravity { get; set => Change(ref field, value); } = true;

    /// <summary>A kinematic body goes where code or animation puts it, and pushes others.</summary>
    [Stored] public bool IsKinematic { get; set => Change(ref field, value); }

    /// <summary>The world's axes along and around which the body doesn't move by itself.</summary>
    [Stored] public LockedAxes LockedAxes { get; set => Change(ref field, value); }

    /// <summary>Bodies of one group don't push each other, as the limbs of a figure. 0 is no group.</summary>
    public int Group { get; set; }

    /// <summary>The velocity of the centre of mass, in units per second.</summary>
    public Vector3 Velocity
    {
        get => Solver?.Velocity.ToVector() ?? velocity;
        set
        {
            velocity = value;
            if (Solver is not null) Solver.Velocity = value.ToJitter();
        }
    }

    /// <summary>The axis the body turns about, as long as the speed in radians per second.</summary>
    public Vector3 AngularVelocity
    {
        get => Solver?.AngularVelocity.ToVector() ?? angularVelocity;
        set
        {
            angularVelocity = value;
            if (Solver is not null) Solver.AngularVelocity = value.ToJitter();
        }
    }

    /// <summary>The body came to rest and is left alone until something stirs it.</summary>
    public bool IsAsleep => Solver is { IsActive: false };

    internal SolverBody? Solver { get; private set; }

    /// <summary>The body that this one hangs on by a joint; the two don't push each other.</summary>
    internal RigidBody? JoinedTo { get; set; }

    /// <summary>How many objects stand above: bodies are written back from the top down.</summary>
    internal int Depth { get; private set; }

    /// <summary>Changes the velocity at once, whatever the mass.</summary>
    public void AddVelocity(Vector3 change) => Velocity += change;

    protected internal override void OnEnable()
    {
        Depth = 0;
        for (var at = Transform.Parent; at is not null; at = at.Parent) Depth++;
        Solver = Dynamics.Add(this);
        (Velocity, AngularVelocity) = (velocity, angularVelocity);
        Transform.Moved += MarkMoved;
        moved = true;
        Rebuild();
        GatherColliders();
    }

    protected internal override void OnDisable()
    {
        velocity = angularVelocity = Vector3.Zero;
        Transform.Moved -= MarkMoved;
        Dynamics.Remove(this);
        Solver = null;
        GatherColliders();
    }

    /// <summary>The colliders changed: the solver's shapes are made anew before the next step.</summary>
    internal void Rebuild() => stale = true;

    /// <summary>Hands to the solver what code changed since the last step.</summary>
    internal void TakeOver()
    {
        if (Solver is null) return;
        if (stale) BuildShapes(Solver);
        if (!moved) return;
        moved = false;

        // Whoever sets a body to where it lies doesn't disturb it.
        if (Transform.Position == writtenPosition && Transform.Rotation == writtenRotation) return;
        Solver.Position = (Transform.Position + Transform.TransformDirection(centerOfMass)).ToJitter();
        Solver.Orientation = Transform.Rotation.ToJitter();
    }

    /// <summary>Puts the object where the solver moved it.</summary>
    internal void WriteBack()
    {
        // A body that didn't move by itself may still have been carried along by its parent's, which was written before.
        if (Solver is null || IsKinematic || (!Solver.IsActive && !moved)) return;
        var rotation = Quaternion.Normalize(Solver.Orientation.ToQuaternion());
        Transform.SetPositionAndRotation(Solver.Position.ToVector() - Vector3.Transform(centerOfMass, rotation), rotation);

        // Looked at once, the transform will tell of the next change.
        (writtenPosition, writtenRotation) = (Transform.Position, Transform.Rotation);
        moved = false;
    }

    private void GatherColliders()
    {
        colliders.Clear();
        GetComponentsInChildren(colliders);
        foreach (var collider in colliders)
            if (collider.IsActiveAndEnabled) collider.Join(collider.GetComponentInParent<RigidBody>());
    }

    private void BuildShapes(SolverBody solver)
    {
        stale = false;
        colliders.Clear();
        GetComponentsInChildren(colliders);
        colliders.RemoveAll(static collider => collider.IsTrigger || collider is MeshCollider || !collider.Body);
        colliders.RemoveAll(collider => !ReferenceEquals(collider.Body, this));

        var place = new Placement(Transform.Position, Transform.Rotation, 1);
        FindCenterOfMass(place);
        solver.ClearShapes(MassInertiaUpdateMode.Preserve);
        foreach (var collider in colliders) solver.AddShape(CreateShape(collider, place), MassInertiaUpdateMode.Preserve);

        solver.MotionType = IsKinematic ? MotionType.Kinematic : MotionType.Dynamic;
        solver.AffectedByGravity = UseGravity;

        // The pull of the last step is still to come: without gravity it would stay for ever.
        if (!UseGravity) solver.Data.DeltaVelocity = default;
        solver.SetMassInertia(MathF.Max(Mass, 1e-3f));
        solver.AllowedMotion = MotionAxes.All & ~(MotionAxes)LockedAxes;
        (writtenRotation, moved) = (default, true);
    }

    private void FindCenterOfMass(in Placement place)
    {
        var sum = Vector3.Zero;
        float volume = 0;
        foreach (var collider in colliders)
        {
            var size = collider.Solid.Bounds.Size;
            float part = size.X * size.Y * size.Z;
            sum += place.ToLocal(collider.Solid.Center) * part;
            volume += part;
        }

        centerOfMass = volume > 0 ? sum / volume : Vector3.Zero;
    }

    private TransformedShape CreateShape(Collider collider, in Placement place)
    {
        var solid = collider.Solid;
        float x = Least(solid.X), y = solid.Y.Length(), z = Least(solid.Z);
        RigidBodyShape shape = solid.Kind switch
        {
            SolidKind.Sphere => new SphereShape(solid.Radius),
            SolidKind.Capsule => new CapsuleShape(solid.Radius, y * 2),
            _ => new BoxShape(x * 2, Least(solid.Y) * 2, z * 2),
        };

        var turn = Quaternion.Conjugate(place.Rotation) * (solid.Kind == SolidKind.Box
            ? collider.Transform.Rotation
            : Mathx.FromToRotation(Vector3.UnitY, y > 0 ? solid.Y : Vector3.UnitY));
        return new TransformedShape(shape, (place.ToLocal(solid.Center) - centerOfMass).ToJitter(), JMatrix.CreateFromQuaternion(turn.ToJitter()));

        static float Least(Vector3 half) => MathF.Max(half.Length(), 1e-3f);
    }

    private void MarkMoved() => moved = true;

    private void Change<T>(ref T setting, T value)
    {
        setting = value;
        stale = true;
    }
}

/// <summary>What a body may not do by itself, along and about the world's axes.</summary>
[Flags]
public enum LockedAxes
{
    None = 0,
    MoveX = 1,
    MoveY = 2,
    MoveZ = 4,
    TurnX = 8,
    TurnY = 16,
    TurnZ = 32,
    Move = MoveX | MoveY | MoveZ,
    Turn = TurnX | TurnY | TurnZ,
}
