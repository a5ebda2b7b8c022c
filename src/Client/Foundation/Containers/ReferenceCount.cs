namespace KX.Utility;

/// <summary>A reference count for an object, which starts at 1. Releasing the object at 0 is up to the caller.</summary>
public sealed class ReferenceCount<T>(T obj)
{
    public T refObj { get; } = obj;

    public int refCount { get; private set; } = 1;

    public void IncRef() => refCount++;

    public void DecRef() => refCount--;

    public bool HasRef() => refCount > 0;

    /// <summary>Sets the reference count to that of another object.</summary>
    public void Copy<S>(ReferenceCount<S> rc) => refCount = rc.refCount;
}
