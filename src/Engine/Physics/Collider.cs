namespace Engine.Physics;

/// <summary>A shape that can be hit, pushed against, or entered.</summary>
public abstract class Collider : Behaviour
{
    private const int Nowhere = -1;

    private Bounds bounds;
    private int leaf = Nowhere;
    private bool stale;

    /// <summary>A trigger stops nothing; it tells when something enters and leaves.</summary>
    [Stored]
    public bool IsTrigger
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Body.OrNull()?.Rebuild();
        }
    }

    /// <summary>The box around the collider in the world; empty while it is switched off.</summary>
    public Bounds Bounds
    {
        get
        {
            PhysicsWorld.TakeOverMoves();
            return leaf == Nowhere ? default : bounds;
        }
    }

    /// <summary>The body that carries the collider: the nearest on its object or above. Null when nothing but code moves it.</summary>
    public RigidBody? Body { get; private set; }

    /// <summary>The collider as it stands in the world.</summary>
    internal Solid Solid { get; private protected set; }

    protected internal override void OnEnable()
    {
        bounds = TakePlace();
        leaf = PhysicsWorld.Colliders.Add(this, bounds);
        Transform.Moved += MarkStale;
        Join(GetComponentInParent<RigidBody>());
    }

    protected internal override void OnDisable()
    {
        Transform.Moved -= MarkStale;
        PhysicsWorld.Colliders.Remove(leaf);
        PhysicsWorld.GroundChanged(this, bounds);
        leaf = Nowhere;
        var body = Body;
        Body = null;
        body.OrNull()?.Rebuild();
    }

    /// <summary>Changes the body that carries the collider.</summary>
    internal void Join(RigidBody? body)
    {
        var old = Body;
        Body = body is { IsActiveAndEnabled: true } ? body : null;
        if (ReferenceEquals(old, Body)) return;
        old.OrNull()?.Rebuild();
        Body.OrNull()?.Rebuild();
    }

    /// <summary>Works out where the collider stands now.</summary>
    internal void Settle()
    {
        stale = false;
        if (leaf == Nowhere) return;
        var before = bounds;
        bounds = TakePlace();
        PhysicsWorld.Colliders.Move(leaf, bounds);
        PhysicsWorld.GroundChanged(this, before);
    }

    /// <summary>Fits the shape to the object also while it is switched off.</summary>
    internal void Fit() => _ = TakePlace();

    /// <summary>Shortens an impact to this collider if a sweep meets it earlier.</summary>
    internal virtual void Meet(in Sweep sweep, ref Impact nearest) => sweep.Meet(Solid, ref nearest);

    internal virtual bool Overlaps(in Solid solid) => Solid.Overlaps(solid);

    /// <summary>Fits the shape to the object's placement and gives the box around it.</summary>
    private protected abstract Bounds TakePlace();

    /// <summary>The shape or its object's placement changed: it is worked out again when somebody asks.</summary>
    private protected void MarkStale()
    {
        if (stale || leaf == Nowhere) return;
        stale = true;
        PhysicsWorld.Moved(this);
    }

    /// <summary>Changes a measure of the shape itself, which a body also has to learn.</summary>
    private protected void Reshape<T>(ref T measure, T value)
    {
        measure = value;
        MarkStale();
        Body.OrNull()?.Rebuild();
    }
}
