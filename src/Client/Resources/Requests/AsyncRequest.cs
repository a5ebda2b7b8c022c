using KX.Core;
namespace KX.Manager;

/// <summary>Something that goes on over several frames, under the pump of <see cref="AsyncRequestManager"/>.</summary>
[Exposed]
public abstract class AsyncRequest : IDisposable
{
    private AsyncRequestAction? actions;
    private bool isStared;

    /// <summary>What is done when the request is.</summary>
    [Exposed] public delegate void AsyncRequestAction();

    [Exposed] public virtual bool isDone => true;

    [Exposed] public virtual float progress => 1;

    /// <summary>What went wrong, or an empty text.</summary>
    [Exposed] public virtual string error => "";

    /// <summary>What a routine yields to go on when the request is done.</summary>
    [Exposed] public AsyncRequestEnumerator enumerator => field ??= new AsyncRequestEnumerator(this);

    /// <summary>Puts the request under the pump, and begins it the first time.</summary>
    [Exposed]
    public void Start()
    {
        Facade.GetManager<AsyncRequestManager>().HoldRequest(this);
        if (isStared) return;
        isStared = true;
        OnStart();
    }

    /// <summary>Takes the next step. The callbacks run once, in the step in which the request is done.</summary>
    [Exposed]
    public void Update()
    {
        OnUpdate();
        if (!isDone) return;
        var callbacks = actions;
        actions = null;
        callbacks?.Invoke();
    }

    [Exposed] public void AddAction(AsyncRequestAction action) => actions += action;

    /// <summary>Puts one callback in the place of all.</summary>
    [Exposed] public void SetAction(AsyncRequestAction? action) => actions = action;

    public abstract void OnStart();

    public abstract void OnUpdate();

    /// <summary>Gives back what the request holds.</summary>
    public virtual void Dispose() => GC.SuppressFinalize(this);
}
