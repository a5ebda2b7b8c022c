using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;
using SolverBody = Jitter2.Dynamics.RigidBody;

namespace Engine.Physics;

/// <summary>Simulates an object with gravity, forces and collisions. Its shape consists of the colliders on the object and its children,
/// except triggers, meshes, and those that belong to another body.</summary>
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

    /// <summary>In kilograms, distributed over the colliders roughly by their volume.</summary>
    [Stored] public float Mass { get; set => Change(ref field, value); } = 1;

    [Stored] public bool UseGravity { get; set => Change(ref field, value); } = true;

    /// <summary>Whether only code or animation moves the body. It still pushes others.</summary>
    [Stored] public bool IsKinematic { get; set => Change(ref field, value); }

    /// <summary>The world axes along or around which the simulation doesn't move the body.</summary>
    [Stored] public LockedAxes LockedAxes { get; set => Change(ref field, value); }

    /// <summary>Bodies of the same group don't collide, such as the limbs of a ragdoll. 0 means no group.</summary>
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

    /// <summary>The rotation axis, with the speed in radians per second as its length.</summary>
    public Vector3 AngularVelocity
    {
        get => Solver?.AngularVelocity.ToVector() ?? angularVelocity;
        set
        {
            angularVelocity = value;
            if (Solver is not null) Solver.AngularVelocity = value.ToJitter();
        }
    }

    /// <summary>Whether the body has come to rest and isn't simulated until a contact or a change wakes it.</summary>
    public bool IsAsleep => Solver is { IsActive: false };

    internal SolverBody? Solver { get; private set; }

    /// <summary>The body to which a joint attaches this one, or null. The two don't collide.</summary>
    internal RigidBody? JoinedTo { get; set; }

    /// <summary>The number of the object's ancestors at the last step. Transforms are written back in this order, parents first.</summary>
    internal int Depth { get; private set; }

    /// <summary>Changes the velocity immediately, independent of the mass.</summary>
    public void AddVelocity(Vector3 change) => Velocity += change;

    protected internal override void OnEnable()
    {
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

    /// <summary>Requests that the body's shapes in the solver are rebuilt before the next step.</summary>
    internal void Rebuild() => stale = true;

    /// <summary>Passes changes of settings, colliders and transform since the last step to the solver.</summary>
    internal void ApplyChanges()
    {
        if (Solver is null) return;
        if (stale) BuildShapes(Solver);

        // The solver would move a kinematic body by its velocity, away from the object.
        if (IsKinematic) Solver.Velocity = Solver.AngularVelocity = JVector.Zero;
        if (!moved) return;
        moved = false;
        Depth = 0;
        for (var at = Transform.Parent; at is not null; at = at.Parent) Depth++;

        // Setting a body to its current position doesn't wake it.
        if (Transform.Position == writtenPosition && Transform.Rotation == writtenRotation) return;
        Solver.Position = (Transform.Position + Transform.TransformDirection(centerOfMass)).ToJitter();
        Solver.Orientation = Transform.Rotation.ToJitter();
    }

    /// <summary>Updates the object's transform from the solver.</summary>
    internal void WriteBack()
    {
        // A resting body may still have been moved along with its parent, whose transform was written before.
        if (Solver is null || IsKinematic || (!Solver.IsActive && !moved)) return;
        var rotation = Quaternion.Normalize(Solver.Orientation.ToQuaternion());
        Transform.SetPositionAndRotation(Solver.Position.ToVector() - Vector3.Transform(centerOfMass, rotation), rotation);

        // The transform raises Moved again only after it was read.
        (writtenPosition, writtenRotation) = (Transform.Position, Transform.Rotation);
        moved = false;
    }

    private void GatherColliders()
    {
        colliders.Clear();
        GetComponentsInChildren(colliders);
        foreach (var collider in colliders)
            if (collider.IsActiveAndEnabled) collider.SetBody(collider.GetComponentInParent<RigidBody>());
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

        // The solver still holds the gravity of the last step. Without gravity it would never be used up.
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
            float part = collider.Solid.Volume;
            sum += place.ToLocal(collider.Solid.Center) * part;
            volume += part;
        }

        centerOfMass = volume > 0 ? sum / volume : Vector3.Zero;
    }

    private TransformedShape CreateShape(Collider collider, in Placement place)
    {
        var solid = collider.Solid;
        // Objects with a scale of 0 have flat shapes, which the solver refuses.
        float x = Least(solid.X.Length()), y = solid.Y.Length(), z = Least(solid.Z.Length()), radius = Least(solid.Radius);
        RigidBodyShape shape = solid.Kind switch
        {
            SolidKind.Sphere => new SphereShape(radius),
            SolidKind.Capsule => new CapsuleShape(radius, y * 2),
            _ => new BoxShape(x * 2, Least(y) * 2, z * 2),
        };

        var turn = Quaternion.Conjugate(place.Rotation) * (solid.Kind == SolidKind.Box
            ? collider.Transform.Rotation
            : Mathx.FromToRotation(Vector3.UnitY, y > 0 ? solid.Y : Vector3.UnitY));
        return new TransformedShape(shape, (place.ToLocal(solid.Center) - centerOfMass).ToJitter(), JMatrix.CreateFromQuaternion(turn.ToJitter()));

        static float Least(float size) => MathF.Max(size, 1e-3f);
    }

    private void MarkMoved() => moved = true;

    private void Change<T>(ref T setting, T value)
    {
        setting = value;
        stale = true;
    }
}

/// <summary>Movements that the simulation may not apply to a body, along and around the world axes.</summary>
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
