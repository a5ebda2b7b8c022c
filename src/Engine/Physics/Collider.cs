namespace Engine.Physics;

/// <summary>Base class of collision shapes. Queries hit them, rigid bodies collide with them, and triggers report overlaps.</summary>
public abstract class Collider : Behaviour
{
    private const int Nowhere = -1;

    private Bounds bounds;
    private int leaf = Nowhere;
    private bool stale;

    /// <summary>Whether the collider blocks nothing and only reports overlaps to trigger listeners. Queries find it only on request.</summary>
    [Stored]
    public bool IsTrigger
    {
        get;
        set
        {
            if (field == value) return;
            if (leaf != Nowhere) PhysicsWorld.GroundChanged(this, bounds);
            field = value;
            Body.OrNull()?.Rebuild();
        }
    }

    /// <summary>The bounding box in world space; all zero while the collider is disabled.</summary>
    public Bounds Bounds
    {
        get
        {
            PhysicsWorld.UpdateMovedColliders();
            return leaf == Nowhere ? default : bounds;
        }
    }

    /// <summary>The rigid body that the collider belongs to: the nearest on its object or a parent. Null for a static collider, and while the
    /// collider or that body is disabled. A change of parents takes effect at the next query or physics step.</summary>
    public RigidBody? Body { get; private set; }

    /// <summary>The shape in world space. Mesh colliders have none.</summary>
    internal Solid Solid { get; private protected set; }

    protected internal override void OnEnable()
    {
        bounds = UpdateShape();
        leaf = PhysicsWorld.Colliders.Add(this, bounds);
        Transform.Moved += MarkStale;
        SetBody(GetComponentInParent<RigidBody>());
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

    /// <summary>Sets the rigid body that the collider belongs to. A disabled body counts as none.</summary>
    internal void SetBody(RigidBody? body)
    {
        var old = Body;
        Body = body is { IsActiveAndEnabled: true } ? body : null;
        if (ReferenceEquals(old, Body)) return;
        old.OrNull()?.Rebuild();
        Body.OrNull()?.Rebuild();
    }

    /// <summary>Updates the collider after its object has moved or got another parent. Wakes the bodies that may have rested on it.</summary>
    internal void UpdateInTree()
    {
        stale = false;
        if (leaf == Nowhere) return;
        var before = bounds;
        bounds = UpdateShape();
        PhysicsWorld.Colliders.Move(leaf, bounds);
        PhysicsWorld.GroundChanged(this, before);
        // Most scenes have no bodies, and the search visits all ancestors.
        SetBody(Dynamics.Bodies.Count > 0 ? GetComponentInParent<RigidBody>() : null);
    }

    /// <summary>Updates the shape in world space, also while the collider is disabled.</summary>
    internal void Fit() => _ = UpdateShape();

    /// <summary>Replaces the nearest impact if a sweep hits this collider earlier.</summary>
    internal virtual void Meet(in Sweep sweep, ref Impact nearest) => sweep.Meet(Solid, ref nearest);

    internal virtual bool Overlaps(in Solid solid) => Solid.Overlaps(solid);

    /// <summary>Updates the shape from the object's transform and returns its bounding box in world space.</summary>
    private protected abstract Bounds UpdateShape();

    /// <summary>Marks the shape as changed. It is updated before the next query or physics step.</summary>
    private protected void MarkStale()
    {
        if (stale || leaf == Nowhere) return;
        stale = true;
        PhysicsWorld.Moved(this);
    }

    /// <summary>Sets a dimension of the shape, and marks the shapes of this collider and of its rigid body for an update.</summary>
    private protected void Reshape<T>(ref T measure, T value)
    {
        measure = value;
        MarkStale();
        Body.OrNull()?.Rebuild();
    }
}
