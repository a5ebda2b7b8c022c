using System.Runtime.InteropServices;

namespace Engine.Objects;

/// <summary>Where an object is, how it is turned and scaled, and whose child it is.</summary>
/// <remarks>
/// World placement is worked out when somebody looks. A change marks the object and everything below it as
/// <see cref="pending"/>; looking resolves the parents first. So below a pending transform all are pending, and a second
/// change before anybody looked stops at the first one it meets.
/// </remarks>
[Exposed]
public class Transform : Component
{
    /// <summary>Most transforms have none, and share an empty list, so that marking a figure as moved looks at less memory.</summary>
    private static readonly List<Transform> none = [];

    /// <summary>Those that somebody listens to, and that have moved while several threads were at it.</summary>
    private static readonly List<Transform> unheard = [];
    private static bool areManyAtWork;

    private List<Transform> children = none;
    private Vector3 localPosition;
    private Quaternion localRotation = Quaternion.Identity;
    private Vector3 localScale = Vector3.One;
    private Quaternion worldRotation = Quaternion.Identity;
    private Matrix4x4 worldMatrix = Matrix4x4.Identity;
    private int version = 1;
    private bool pending = true;

    /// <summary>Tells that the placement will be another one than was last seen. It can't be read yet: note it and look later.</summary>
    /// <remarks>Told once; the next change is told after somebody looked.</remarks>
    internal event Action? Moved;

    // ---- Placement below the parent --------------------------------------------------------------------------

    [Exposed, Stored]
    public virtual Vector3 LocalPosition
    {
        get => localPosition;
        set
        {
            localPosition = value;
            MarkChanged();
        }
    }

    [Exposed, Stored]
    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            localRotation = Straighten(value);
            MarkChanged();
        }
    }

    [Exposed, Stored]
    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            localScale = value;
            MarkChanged();
        }
    }

    /// <summary>Degrees about x, y and z, applied z first, then x, then y; read back within 0 to 360.</summary>
    [Exposed]
    public Vector3 LocalEulerAngles
    {
        get => Mathx.ToEuler(localRotation);
        set => LocalRotation = Mathx.Euler(value);
    }

    // ---- Placement in the world ------------------------------------------------------------------------------

    [Exposed]
    public Vector3 Position
    {
        get => WorldMatrix.Translation;
        set => LocalPosition = Parent is null ? value : Parent.InverseTransformPoint(value);
    }

    [Exposed]
    public Quaternion Rotation
    {
        get
        {
            Resolve();
            return worldRotation;
        }
        set => LocalRotation = Parent is null ? value : Quaternion.Normalize(Quaternion.Conjugate(Parent.Rotation) * value);
    }

    [Exposed]
    public Vector3 EulerAngles
    {
        get => Mathx.ToEuler(Rotation);
        set => Rotation = Mathx.Euler(value);
    }

    /// <summary>The scale along the object's own axes. Exact unless a parent is scaled unevenly and the child turned.</summary>
    [Exposed]
    public Vector3 WorldScale
    {
        get
        {
            var matrix = WorldMatrix;
            var axes = Matrix4x4.CreateFromQuaternion(worldRotation);
            return new Vector3(Vector4.Dot(matrix.X, axes.X), Vector4.Dot(matrix.Y, axes.Y), Vector4.Dot(matrix.Z, axes.Z));
        }
    }

    [Exposed]
    public Vector3 Right
    {
        get => Vector3.Transform(Vector3.UnitX, Rotation);
        set => Rotation = Mathx.FromToRotation(Vector3.UnitX, value);
    }

    [Exposed]
    public Vector3 Up
    {
        get => Vector3.Transform(Vector3.UnitY, Rotation);
        set => Rotation = Mathx.FromToRotation(Vector3.UnitY, value);
    }

    [Exposed]
    public Vector3 Forward
    {
        get => Vector3.Transform(Vector3.UnitZ, Rotation);
        set => Rotation = Mathx.LookRotation(value, Vector3.UnitY);
    }

    /// <summary>Takes local points to the world; for row vectors, as everything in System.Numerics.</summary>
    public Matrix4x4 WorldMatrix
    {
        get
        {
            Resolve();
            return worldMatrix;
        }
    }

    /// <summary>Grows with every change of world placement that somebody could have seen: remember it to notice the next.</summary>
    public int Version
    {
        get
        {
            Resolve();
            return version;
        }
    }

    // ---- Parents and children --------------------------------------------------------------------------------

    [Exposed, BareReference]
    public Transform? Parent { get; private set; }

    [Exposed]
    public int ChildCount => children.Count;

    [Exposed]
    public Transform Root => Parent is null ? this : Parent.Root;

    /// <summary>The place among the parent's children, or among the scene's roots. Later siblings are drawn on top.</summary>
    [Exposed]
    public int SiblingIndex
    {
        get => Parent is null ? GameObject.Scene?.IndexOfRoot(GameObject) ?? 0 : Parent.children.IndexOf(this);
        set
        {
            if (Parent is null)
            {
                GameObject.Scene?.MoveRoot(GameObject, value);
                return;
            }

            var parent = Parent;
            parent.children.Remove(this);
            parent.children.Insert(Math.Clamp(value, 0, parent.children.Count), this);
            parent.OnChildrenChanged();
        }
    }

    [Exposed]
    public Transform GetChild(int index) => children[index];

    /// <summary>Moves the object under another parent, or to the root of its scene.</summary>
    /// <param name="keepWorldPlacement">Stay where it is in the world, or keep the local values and jump with the parent.</param>
    [Exposed]
    public void SetParent(Transform? parent, bool keepWorldPlacement = true)
    {
        if (parent == Parent) return;
        if (parent is not null && parent.IsChildOf(this))
            throw new ArgumentException($"{Name} can't become a child of {parent.Name}, which lies below it.");

        var (position, rotation, scale) = keepWorldPlacement ? (Position, Rotation, WorldScale) : default;
        var oldParent = Parent;
        if (oldParent is null) GameObject.Scene?.RemoveRoot(GameObject);
        else oldParent.RemoveChild(this);

        Parent = parent;
        parent?.AddChild(this);
        var scene = parent is null ? GameObject.Scene : parent.GameObject.Scene;
        if (scene != GameObject.Scene) GameObject.SetScene(scene);
        if (parent is null) scene?.AddRoot(GameObject);

        if (keepWorldPlacement)
        {
            Position = position;
            Rotation = rotation;
            LocalScale = parent is null ? scale : Mathx.DivideOrZero(scale, parent.WorldScale);
        }

        MarkChanged();
        oldParent?.OnChildrenChanged();
        parent?.OnChildrenChanged();
        OnParentChanged();
        GameObject.RefreshActivity();
    }

    /// <summary>Moves all children to the root of the scene, where they stand.</summary>
    [Exposed]
    public void DetachChildren()
    {
        while (children.Count > 0) children[0].SetParent(null);
    }

    /// <summary>Follows names through direct children: "Panel/Grid/Button". Finds inactive ones too.</summary>
    [Exposed]
    public Transform? Find(string path)
    {
        var at = this;
        foreach (var part in path.AsSpan().Split('/'))
        {
            var name = path.AsSpan(part);
            Transform? next = null;
            foreach (var child in at.children)
            {
                if (!name.SequenceEqual(child.GameObject.Name)) continue;
                next = child;
                break;
            }

            if (next is null) return null;
            at = next;
        }

        return at;
    }

    /// <summary>True for the transform itself and for everything below it.</summary>
    [Exposed]
    public bool IsChildOf(Transform other)
    {
        for (var at = this; at is not null; at = at.Parent)
            if (ReferenceEquals(at, other)) return true;
        return false;
    }

    // ---- Between local and world -----------------------------------------------------------------------------

    [Exposed]
    public Vector3 TransformPoint(Vector3 local) => Vector3.Transform(local, WorldMatrix);

    /// <summary>Turns and scales, but doesn't move.</summary>
    [Exposed]
    public Vector3 TransformVector(Vector3 local) => Vector3.TransformNormal(local, WorldMatrix);

    /// <summary>Turns only: the length stays.</summary>
    [Exposed]
    public Vector3 TransformDirection(Vector3 local) => Vector3.Transform(local, Rotation);

    /// <summary>World to local. Along an axis that is scaled to zero the answer is 0.</summary>
    [Exposed]
    public Vector3 InverseTransformPoint(Vector3 world)
    {
        Resolve();
        var below = Parent is null ? world : Parent.InverseTransformPoint(world);
        return Unturn(below - localPosition);
    }

    [Exposed]
    public Vector3 InverseTransformVector(Vector3 world) =>
        Unturn(Parent is null ? world : Parent.InverseTransformVector(world));

    [Exposed]
    public Vector3 InverseTransformDirection(Vector3 world) => Vector3.Transform(world, Quaternion.Conjugate(Rotation));

    // ---- Moving ----------------------------------------------------------------------------------------------

    [Exposed]
    public void SetPositionAndRotation(Vector3 position, Quaternion rotation)
    {
        Position = position;
        Rotation = rotation;
    }

    /// <summary>Moves along the object's own axes, or along the world's.</summary>
    [Exposed]
    public void Translate(Vector3 offset, bool inWorld = false) => Position += inWorld ? offset : TransformDirection(offset);

    [Exposed]
    public void RotateAround(Vector3 point, Vector3 axis, float degrees)
    {
        var turn = Mathx.AngleAxis(degrees, axis);
        Position = point + Vector3.Transform(Position - point, turn);
        Rotation = Quaternion.Normalize(turn * Rotation);
    }

    /// <summary>Turns +z towards a point in the world.</summary>
    [Exposed]
    public void LookAt(Vector3 target) => LookAt(target, Vector3.UnitY);

    public void LookAt(Vector3 target, Vector3 up)
    {
        var direction = target - Position;
        if (direction.LengthSquared() > 1e-12f) Rotation = Mathx.LookRotation(direction, up);
    }

    // ---- For the layer ---------------------------------------------------------------------------------------

    /// <summary>Lets a derived transform work out its local position before the world placement is taken from it.</summary>
    protected virtual void BeforeResolve()
    {
    }

    protected virtual void OnParentChanged()
    {
    }

    protected virtual void OnChildrenChanged()
    {
    }

    /// <summary>Sets the local position without telling anybody, from inside <see cref="BeforeResolve"/>.</summary>
    protected void SetResolvedPosition(Vector3 value) => localPosition = value;

    protected void MarkChanged()
    {
        if (pending) return;
        pending = true;
        if (Moved is not null) TellMoved();
        foreach (var child in CollectionsMarshal.AsSpan(children)) child.MarkChanged();
    }

    private void TellMoved()
    {
        if (!areManyAtWork) Moved!();
        else
            lock (unheard) unheard.Add(this);
    }

    /// <summary>Does work that sets placements on several threads. Who listens hears of it afterwards, on this one.</summary>
    /// <remarks>Nobody may look at a placement meanwhile.</remarks>
    internal static void MoveOnAllCores(IParallelWork work, int count, int most)
    {
        areManyAtWork = true;
        try
        {
            Workers.Run(work, count, most);
        }
        finally
        {
            areManyAtWork = false;
            foreach (var transform in unheard) transform.Moved?.Invoke();
            unheard.Clear();
        }
    }

    /// <summary>Takes parent, children and placement over from the transform that it replaces on the same object.</summary>
    internal virtual void TakePlaceOf(Transform old)
    {
        localPosition = old.localPosition;
        localRotation = old.localRotation;
        localScale = old.localScale;
        Parent = old.Parent;
        if (Parent is not null) Parent.children[Parent.children.IndexOf(old)] = this;
        foreach (var child in old.children)
        {
            child.Parent = this;
            AddChild(child);
        }

        old.children = none;
        Moved += old.Moved;
        foreach (var child in children) child.MarkChanged();
    }

    /// <summary>Puts a tree that is built asleep below a parent, and tells nobody yet.</summary>
    internal void JoinAsleep(Transform parent)
    {
        Parent = parent;
        parent.AddChild(this);
        MarkChanged();
    }

    internal void TellFamily()
    {
        Parent?.OnChildrenChanged();
        OnParentChanged();
    }

    /// <summary>Stands, turns and grows in the world as another transform does.</summary>
    internal void PlaceLike(Transform other)
    {
        SetPositionAndRotation(other.Position, other.Rotation);
        LocalScale = Parent is null ? other.WorldScale : Mathx.DivideOrZero(other.WorldScale, Parent.WorldScale);
    }

    internal void SetParentForDestruction()
    {
        var parent = Parent;
        Parent = null;
        if (parent is null) return;
        parent.RemoveChild(this);
        parent.OnChildrenChanged();
    }

    private void AddChild(Transform child)
    {
        if (ReferenceEquals(children, none)) children = [];
        children.Add(child);
    }

    /// <summary>What came last often goes first, and a pool has many.</summary>
    private void RemoveChild(Transform child) => children.RemoveAt(children.LastIndexOf(child));

    /// <remarks>
    /// Drawing looks at many transforms on many threads at once. Two that resolve the same one write the same values, so all
    /// that matters is that it counts as resolved last.
    /// </remarks>
    protected void Resolve()
    {
        if (!pending) return;
        Parent?.Resolve();
        BeforeResolve();
        version++;

        var matrix = Matrix4x4.CreateFromQuaternion(localRotation);
        matrix.X *= localScale.X;
        matrix.Y *= localScale.Y;
        matrix.Z *= localScale.Z;
        matrix.Translation = localPosition;
        if (Parent is null)
        {
            worldMatrix = matrix;
            worldRotation = localRotation;
        }
        else
        {
            worldMatrix = matrix * Parent.worldMatrix;
            worldRotation = Parent.worldRotation * localRotation;
        }

        Volatile.Write(ref pending, false);
    }

    /// <summary>Four zeros, as a missing transform reads, turn nothing. Other lengths than 1 would also scale all that lies below.</summary>
    private static Quaternion Straighten(Quaternion rotation) => rotation.LengthSquared() switch
    {
        > 0.999f and < 1.001f => rotation,
        > 0 => Quaternion.Normalize(rotation),
        _ => Quaternion.Identity,
    };

    private Vector3 Unturn(Vector3 vector) =>
        Mathx.DivideOrZero(Vector3.Transform(vector, Quaternion.Conjugate(localRotation)), localScale);
}
