namespace KX.Utility;

/// <summary>Counts the users of an object. What happens when nobody is left is up to whoever asks.</summary>
public sealed class ReferenceCount<T>(T obj)
{
    public T refObj { get; } = obj;

    public int refCount { get; private set; } = 1;

    public void IncRef() => refCount++;

    public void DecRef() => refCount--;

    public bool HasRef() => refCount > 0;

    /// <summary>Takes over how many users another object has.</summary>
    public void Copy<S>(ReferenceCount<S> rc) => refCount = rc.refCount;
}
