namespace KX.Utility;

/// <summary>Lets go of requests and other handles when the object that needed them is destroyed.</summary>
public sealed class DisposeOnDestroy : Behaviour
{
    private readonly List<IDisposable> disposables = [];

    /// <summary>Ties a handle to the life of an object.</summary>
    public static void Add(GameObject? gameObject, IDisposable request)
    {
        if (gameObject) gameObject.GetOrAddComponent<DisposeOnDestroy>().disposables.Add(request);
    }

    /// <summary>Lets another handle take the place of one that an object has.</summary>
    internal static void Exchange(GameObject gameObject, IDisposable old, IDisposable next)
    {
        var disposables = gameObject.GetComponent<DisposeOnDestroy>()!.disposables;
        disposables[disposables.IndexOf(old)] = next;
        old.Dispose();
    }

    /// <summary>The first handle of a type.</summary>
    public T? GetDisposable<T>() where T : class, IDisposable => Find<T>(static _ => true);

    /// <summary>The first handle of a type that fits.</summary>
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
