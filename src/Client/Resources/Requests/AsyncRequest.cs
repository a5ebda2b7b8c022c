using KX.Core;

namespace KX.Manager;

/// <summary>Something that goes on over several frames and ends well or badly. All loads and downloads are requests.</summary>
[Exposed]
public abstract class AsyncRequest : IDisposable
{
    private AsyncRequestAction? actions;
    private string failure = "";

    /// <summary>Whoever does the work writes it last, maybe on another thread.</summary>
    private volatile Stage stage = Stage.NotStart;

    /// <summary>What is done when the request is.</summary>
    [Exposed] public delegate void AsyncRequestAction();

    /// <summary>How far a request is. Most kinds tell it in a list of their own that has the same numbers.</summary>
    protected enum Stage
    {
        /// <summary>Nothing is wanted of it, or not any more.</summary>
        None = 0,
        NotStart = 1,
        Loading = 2,
        Success = 3,
        Error = 4,
    }

    [Exposed] public virtual bool isDone => HasEnded;

    [Exposed] public virtual float progress => isDone ? 1 : 0;

    /// <summary>What went wrong, or an empty text.</summary>
    [Exposed] public virtual string error => failure;

    /// <summary>What a routine yields to go on when the request is done.</summary>
    [Exposed] public AsyncRequestEnumerator enumerator => field ??= new AsyncRequestEnumerator(this);

    /// <summary>The work itself has ended, whatever else <see cref="isDone"/> waits for.</summary>
    internal bool HasEnded => stage is not (Stage.NotStart or Stage.Loading);

    protected Stage CurrentStage => stage;

    /// <summary>Puts the request under the pump, and begins it the first time.</summary>
    [Exposed]
    public void Start()
    {
        Facade.GetManager<AsyncRequestManager>().HoldRequest(this);
        if (stage != Stage.NotStart) return;
        Begin();
        OnStart();
    }

    /// <summary>Takes the next step. The callbacks run once, in the step in which the request is done.</summary>
    [Exposed]
    public void Update()
    {
        OnUpdate();
        if (isDone) RunActions();
    }

    [Exposed] public void AddAction(AsyncRequestAction action) => actions += action;

    /// <summary>Puts one callback in the place of all.</summary>
    [Exposed] public void SetAction(AsyncRequestAction? action) => actions = action;

    public virtual void OnStart()
    {
    }

    public virtual void OnUpdate()
    {
    }

    /// <summary>Gives back what the request holds.</summary>
    public virtual void Dispose()
    {
        actions = null;
        stage = Stage.None;
        GC.SuppressFinalize(this);
    }

    // ---- For those who do the work ---------------------------------------------------------------------------

    /// <summary>The work goes on, maybe anew.</summary>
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

    /// <summary>Runs the callbacks. One that fails doesn't keep the others waiting.</summary>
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

    /// <summary>Who was disposed of has nothing more to tell.</summary>
    private void End(Stage end)
    {
        if (stage != Stage.None) stage = end;
    }
}
