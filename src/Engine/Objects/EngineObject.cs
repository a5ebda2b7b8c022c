using System.Diagnostics.CodeAnalysis;

namespace Engine.Objects;

/// <summary>Anything with a life of its own: game objects, components, meshes, textures, materials, data assets.</summary>
/// <remarks>
/// A destroyed object equals null. <c>?.</c>, <c>??</c> and <c>is null</c> look at the bare reference and miss that,
/// so they are written after <see cref="EngineObjectExtensions.OrNull{T}"/>.
/// </remarks>
[Exposed]
public abstract class EngineObject
{
    private static int lastInstanceId;

    protected EngineObject()
    {
        if (this is not (Component or GameObject)) LiveObjects.Add(this);
    }

    [Exposed] public virtual string Name { get; set; } = "";

    /// <summary>Unique for the life of the process and growing, so it also tells which of two objects is older.</summary>
    [Exposed] public int InstanceId { get; } = Interlocked.Increment(ref lastInstanceId);

    /// <summary>Bytes this object holds outside the managed heap's own bookkeeping, as far as it can tell.</summary>
    public virtual long MemoryEstimate => 0;

    /// <summary>True once the object is gone; such an object also equals null.</summary>
    public bool IsDestroyed { get; private set; }

    /// <summary>Destroys an object at the end of the frame, or after a number of scaled seconds.</summary>
    [Exposed]
    public static void Destroy(EngineObject? target, float delay = 0)
    {
        if (target != null) DestructionQueue.Add(target, delay);
    }

    /// <summary>Destroys an object inside the call.</summary>
    [Exposed]
    public static void DestroyNow(EngineObject? target)
    {
        if (target != null) target.DestroyCore();
    }

    /// <summary>Gives up what the object holds. Runs once; the object still counts as alive while it runs.</summary>
    protected virtual void Release()
    {
    }

    internal virtual void DestroyCore()
    {
        if (!IsDestroyed) ReleaseAndMark();
    }

    internal void ReleaseAndMark()
    {
        Guarded.Run(this, static self => self.Release());
        MarkDestroyed();
    }

    internal void MarkDestroyed() => IsDestroyed = true;

    public static implicit operator bool([NotNullWhen(true)] EngineObject? target) => target is { IsDestroyed: false };

    public static bool operator ==(EngineObject? left, EngineObject? right) =>
        ReferenceEquals(left, right) || (!(bool)left && !(bool)right);

    public static bool operator !=(EngineObject? left, EngineObject? right) => !(left == right);

    public override bool Equals(object? obj) => ReferenceEquals(this, obj);

    public override int GetHashCode() => InstanceId;

    public override string ToString() => $"{Name} ({GetType().Name})";
}
