namespace KX.Utility;

/// <summary>Disposes of requests and other handles when the object that uses them is destroyed.</summary>
public sealed class DisposeOnDestroy : Behaviour
{
    private readonly List<IDisposable> disposables = [];

    /// <summary>Adds a handle, which is disposed of when the object is destroyed. Does nothing without an object.</summary>
    public static void Add(GameObject? gameObject, IDisposable request)
    {
        if (gameObject) gameObject.GetOrAddComponent<DisposeOnDestroy>().disposables.Add(request);
    }

    /// <summary>Replaces a handle that is disposed of when the object is destroyed, and disposes of the old one now.</summary>
    internal static void Exchange(GameObject gameObject, IDisposable old, IDisposable next)
    {
        var disposables = gameObject.GetComponent<DisposeOnDestroy>()!.disposables;
        disposables[disposables.IndexOf(old)] = next;
        old.Dispose();
    }

    /// <summary>Returns the first handle of a type among those that are disposed of with this object; null without one.</summary>
    public T? GetDisposable<T>() where T : class, IDisposable => Find<T>(static _ => true);

    /// <summary>Returns the first handle of a type that matches a condition; null without one.</summary>
    public T? Find<T>(Predicate<T> fits) where T : class, IDisposable
    {
        foreach (var disposable in disposables)
            if (disposable is T found && fits(found)) return found;
        return null;
    }

    protected override void Release()
    {
        foreach (var disposable in disposables) ErrorIsolation.Run(this, _ => disposable.Dispose());
        disposables.Clear();
    }
}
