using KX.Core;

namespace KX.Manager;

/// <summary>An asynchronous operation that runs over several frames and succeeds or fails, such as a load or a web request.</summary>
[Exposed]
public abstract class AsyncRequest : IDisposable
{
    private AsyncRequestAction? actions;
    private string failure = "";

    /// <summary>The state of the request. When the work ends, possibly on another thread, it is written after all results.</summary>
    private volatile Stage stage = Stage.NotStart;

    /// <summary>A callback that runs when the request is done.</summary>
    [Exposed] public delegate void AsyncRequestAction();

    /// <summary>The state of a request. Some subclasses cast it to a public enumeration of their own, which has the same values.</summary>
    protected enum Stage
    {
        /// <summary>The request has no work, or was disposed of. It counts as done.</summary>
        None = 0,
        NotStart = 1,
        Loading = 2,
        Success = 3,
        Error = 4,
    }

    [Exposed] public virtual bool isDone => HasEnded;

    [Exposed] public virtual float progress => isDone ? 1 : 0;

    /// <summary>The error message; empty without an error.</summary>
    [Exposed] public virtual string error => failure;

    /// <summary>An object that a routine yields to wait for the request.</summary>
    [Exposed] public AsyncRequestEnumerator enumerator => field ??= new AsyncRequestEnumerator(this);

    /// <summary>Whether the work has ended or the request was disposed of. Subclasses may extend <see cref="isDone"/> to wait for more.</summary>
    internal bool HasEnded => stage is not (Stage.NotStart or Stage.Loading);

    protected Stage CurrentStage => stage;

    /// <summary>Registers the request for updates, and starts its work if it has not started yet.</summary>
    [Exposed]
    public void Start()
    {
        Facade.GetManager<AsyncRequestManager>().HoldRequest(this);
        if (stage != Stage.NotStart) return;
        Begin();
        OnStart();
    }

    /// <summary>Runs the next step. The callbacks run once, in the step in which the request is done.</summary>
    [Exposed]
    public void Update()
    {
        OnUpdate();
        if (isDone) RunActions();
    }

    [Exposed] public void AddAction(AsyncRequestAction action) => actions += action;

    /// <summary>Replaces all callbacks by one, or removes them.</summary>
    [Exposed] public void SetAction(AsyncRequestAction? action) => actions = action;

    public virtual void OnStart()
    {
    }

    public virtual void OnUpdate()
    {
    }

    /// <summary>Releases what the request holds. Callbacks that have not run yet are dropped.</summary>
    public virtual void Dispose()
    {
        actions = null;
        stage = Stage.None;
        GC.SuppressFinalize(this);
    }

    // ---- For subclasses --------------------------------------------------------------------------------------

    /// <summary>Marks the request as running. A finished request can run again.</summary>
    protected void Begin()
    {
        failure = "";
        stage = Stage.Loading;
    }

    protected void Succeed() => End(Stage.Success);

    protected void Fail(string error)
    {
        failure = error;
        End(Stage.Error);
    }

    /// <summary>Runs the callbacks. An exception in one is logged, and the others still run.</summary>
    protected void RunActions()
    {
        var callbacks = actions;
        actions = null;
        foreach (var callback in Delegate.EnumerateInvocationList(callbacks))
        {
            try
            {
                callback();
            }
            catch (Exception exception)
            {
                Log.Exception(exception);
            }
        }
    }

    internal void RemoveAction(AsyncRequestAction action) => actions -= action;

    /// <summary>Sets the final state, unless the request was disposed of.</summary>
    private void End(Stage end)
    {
        if (stage != Stage.None) stage = end;
    }
}
