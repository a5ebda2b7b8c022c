using System.Runtime.InteropServices;

namespace Engine.Objects;

/// <summary>Position, rotation and scale of an object, and its parent and children.</summary>
/// <remarks>
/// World placement is computed on demand. A change marks the transform and all its descendants as <see cref="pending"/>.
/// Marking stops at a transform that is pending already, since its descendants are pending too: reading one would have resolved it.
/// </remarks>
[Exposed]
public class Transform : Component
{
    /// <summary>An empty list shared by all transforms without children, so that marking a hierarchy as moved touches less memory.</summary>
    private static readonly List<Transform> none = [];

    /// <summary>Transforms with subscribers of <see cref="Moved"/> that changed during <see cref="MoveOnAllCores"/>.</summary>
    private static readonly List<Transform> pendingNotifications = [];
    private static bool isParallel;

    private List<Transform> children = none;
    private Vector3 localPosition;
    private Quaternion localRotation = Quaternion.Identity;
    private Vector3 localScale = Vector3.One;
    private Quaternion worldRotation = Quaternion.Identity;
    private Matrix4x4 worldMatrix = Matrix4x4.Identity;
    private int version = 1;
    private bool pending = true;

    /// <summary>Raised at the first change of the world placement since the placement was last read.</summary>
    /// <remarks>Handlers only note the change, and read the placement later.</remarks>
    internal event Action? Moved;

    // ---- Local placement -------------------------------------------------------------------------------------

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
            localRotation = NormalizeRotation(value);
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

    /// <summary>Euler angles in degrees, applied in the order z, x, y; read back within 0 to 360.</summary>
    [Exposed]
    public Vector3 LocalEulerAngles
    {
        get => Mathx.ToEuler(localRotation);
        set => LocalRotation = Mathx.Euler(value);
    }

    // ---- World placement -------------------------------------------------------------------------------------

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

    /// <summary>The world scale along the object's own axes. Approximate if a parent is scaled non-uniformly and the child rotated.</summary>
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

    /// <summary>Transforms local to world coordinates; for row vectors, as everything in System.Numerics.</summary>
    public Matrix4x4 WorldMatrix
    {
        get
        {
            Resolve();
            return worldMatrix;
        }
    }

    /// <summary>Increases when the world placement changes. Compare it with a stored value to detect changes.</summary>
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

    /// <summary>The index among the parent's children, or among the scene's roots. In the interface, later siblings are drawn on top.</summary>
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
    /// <param name="keepWorldPlacement">Whether the object stays in place in the world, or keeps its local values under the new parent.</param>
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

    /// <summary>Moves all children to the root of the scene. They keep their world placement.</summary>
    [Exposed]
    public void DetachChildren()
    {
        while (children.Count > 0) children[0].SetParent(null);
    }

    /// <summary>Returns the descendant at a path of names ("Panel/Grid/Button"), or null. Finds inactive ones too.</summary>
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

    /// <summary>Whether the transform is the other one or a descendant of it.</summary>
    [Exposed]
    public bool IsChildOf(Transform other)
    {
        for (var at = this; at is not null; at = at.Parent)
            if (ReferenceEquals(at, other)) return true;
        return false;
    }

    // ---- Conversion between local and world coordinates ------------------------------------------------------

    [Exposed]
    public Vector3 TransformPoint(Vector3 local) => Vector3.Transform(local, WorldMatrix);

    /// <summary>Converts a vector from local to world space with rotation and scale, but no translation.</summary>
    [Exposed]
    public Vector3 TransformVector(Vector3 local) => Vector3.TransformNormal(local, WorldMatrix);

    /// <summary>Converts a direction from local to world space by the rotation only: its length stays.</summary>
    [Exposed]
    public Vector3 TransformDirection(Vector3 local) => Vector3.Transform(local, Rotation);

    /// <summary>Converts a point from world to local coordinates. Along an axis that is scaled to zero the result is 0.</summary>
    [Exposed]
    public Vector3 InverseTransformPoint(Vector3 world)
    {
        Resolve();
        var below = Parent is null ? world : Parent.InverseTransformPoint(world);
        return FromParentSpace(below - localPosition);
    }

    [Exposed]
    public Vector3 InverseTransformVector(Vector3 world) =>
        FromParentSpace(Parent is null ? world : Parent.InverseTransformVector(world));

    [Exposed]
    public Vector3 InverseTransformDirection(Vector3 world) => Vector3.Transform(world, Quaternion.Conjugate(Rotation));

    // ---- Moving ----------------------------------------------------------------------------------------------

    [Exposed]
    public void SetPositionAndRotation(Vector3 position, Quaternion rotation)
    {
        Position = position;
        Rotation = rotation;
    }

    /// <summary>Moves the object by an offset along its own axes, or along the world's. The object's scale has no effect on it.</summary>
    [Exposed]
    public void Translate(Vector3 offset, bool inWorld = false) => Position += inWorld ? offset : TransformDirection(offset);

    [Exposed]
    public void RotateAround(Vector3 point, Vector3 axis, float degrees)
    {
        var turn = Mathx.AngleAxis(degrees, axis);
        Position = point + Vector3.Transform(Position - point, turn);
        Rotation = Quaternion.Normalize(turn * Rotation);
    }

    /// <summary>Rotates the object so that its +z axis points to a world position, and its +y axis upwards.</summary>
    [Exposed]
    public void LookAt(Vector3 target) => LookAt(target, Vector3.UnitY);

    public void LookAt(Vector3 target, Vector3 up)
    {
        var direction = target - Position;
        if (direction.LengthSquared() > 1e-12f) Rotation = Mathx.LookRotation(direction, up);
    }

    // ---- For the engine and derived transforms ---------------------------------------------------------------

    /// <summary>Called before the world placement is computed, so that a derived transform can update its local position.</summary>
    protected virtual void BeforeResolve()
    {
    }

    protected virtual void OnParentChanged()
    {
    }

    protected virtual void OnChildrenChanged()
    {
    }

    /// <summary>Sets the local position without notifications, from inside <see cref="BeforeResolve"/>.</summary>
    protected void SetResolvedPosition(Vector3 value) => localPosition = value;

    protected void MarkChanged()
    {
        if (pending) return;
        pending = true;
        if (Moved is not null) NotifyMoved();
        foreach (var child in CollectionsMarshal.AsSpan(children)) child.MarkChanged();
    }

    private void NotifyMoved()
    {
        if (!isParallel) Moved!();
        else
            lock (pendingNotifications) pendingNotifications.Add(this);
    }

    /// <summary>Changes transforms on several threads (see <see cref="Workers.Run"/>). Raises <see cref="Moved"/> afterwards, on the calling
    /// thread.</summary>
    /// <remarks>The work may read only local values, no world placement.</remarks>
    internal static void MoveOnAllCores(IParallelWork work, int count, int maxLength)
    {
        isParallel = true;
        try
        {
            Workers.Run(work, count, maxLength);
        }
        finally
        {
            isParallel = false;
            foreach (var transform in pendingNotifications) transform.Moved?.Invoke();
            pendingNotifications.Clear();
        }
    }

    /// <summary>Replaces another transform on the same object: takes over its parent, children and placement.</summary>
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

    /// <summary>Attaches an inactive tree to a parent, with its local values. The hierarchy hooks run in <see cref="NotifyHierarchy"/>.</summary>
    internal void AttachInactive(Transform parent)
    {
        Parent = parent;
        parent.AddChild(this);
        MarkChanged();
    }

    internal void NotifyHierarchy()
    {
        Parent?.OnChildrenChanged();
        OnParentChanged();
    }

    /// <summary>Takes the world position, rotation and scale of another transform.</summary>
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

    /// <summary>
    /// Removes a child. Searches from the end: the objects added last are often removed first, and a pool has many children.
    /// </summary>
    private void RemoveChild(Transform child) => children.RemoveAt(children.LastIndexOf(child));

    /// <summary>Computes the world placement if it is out of date. Thread-safe for concurrent readers.</summary>
    /// <remarks>
    /// Rendering reads many transforms on several threads. Two threads that resolve the same one write the same placement, so it
    /// is enough that <see cref="pending"/> is cleared last.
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

    /// <summary>
    /// Normalizes a rotation, since one with another length than 1 would also scale the descendants. Zeros become the identity: stored
    /// data without a rotation contain them.
    /// </summary>
    private static Quaternion NormalizeRotation(Quaternion rotation) => rotation.LengthSquared() switch
    {
        > 0.999f and < 1.001f => rotation,
        > 0 => Quaternion.Normalize(rotation),
        _ => Quaternion.Identity,
    };

    private Vector3 FromParentSpace(Vector3 vector) =>
        Mathx.DivideOrZero(Vector3.Transform(vector, Quaternion.Conjugate(localRotation)), localScale);
}
