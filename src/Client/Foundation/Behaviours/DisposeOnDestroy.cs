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

    public T? GetDisposable<T>() where T : class, IDisposable => disposables.OfType<T>().FirstOrDefault();

    protected override void Release()
    {
        foreach (var disposable in disposables) disposable.Dispose();
        disposables.Clear();
    }
}
