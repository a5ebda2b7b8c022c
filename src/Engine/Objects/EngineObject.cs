using System.Diagnostics.CodeAnalysis;

namespace Engine.Objects;

/// <summary>Base class of everything that is explicitly destroyed: game objects, components, meshes, textures, materials, data assets.</summary>
/// <remarks>
/// A destroyed object equals null. But <c>?.</c>, <c>??</c> and <c>is null</c> don't notice that: call
/// <see cref="EngineObjectExtensions.OrNull{T}"/> before them.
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

    /// <summary>Unique within the process, and increasing: of two objects, the older one has the smaller id.</summary>
    [Exposed] public int InstanceId { get; } = Interlocked.Increment(ref lastInstanceId);

    /// <summary>Estimated size of the object's data in main and graphics memory, in bytes; 0 for types without an estimate.</summary>
    public virtual long MemoryEstimate => 0;

    /// <summary>Whether the object was destroyed; it then also equals null.</summary>
    public bool IsDestroyed { get; private set; }

    /// <summary>Destroys an object at the end of the frame, or after a number of scaled seconds.</summary>
    [Exposed]
    public static void Destroy(EngineObject? target, float delay = 0)
    {
        if (target != null) DestructionQueue.Add(target, delay);
    }

    /// <summary>Destroys an object immediately, within the call.</summary>
    [Exposed]
    public static void DestroyNow(EngineObject? target)
    {
        if (target != null) target.DestroyCore();
    }

    /// <summary>Releases the resources of the object. Called once; during the call the object doesn't count as destroyed yet.</summary>
    protected virtual void Release()
    {
    }

    internal virtual void DestroyCore()
    {
        if (!IsDestroyed) ReleaseAndMark();
    }

    internal void ReleaseAndMark()
    {
        ErrorIsolation.Run(this, static self => self.Release());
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
