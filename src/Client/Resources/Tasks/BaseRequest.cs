using System.Collections;
using KX.Manager;
using KX.Utility;

namespace Framework;

/// <summary>A handle to a load, which may be shared. It keeps the result loaded until it is disposed of. Routines can yield it.</summary>
[Exposed]
public class BaseRequest : IEnumerator, IDisposable
{
    /// <summary>The load itself, which other requests may share; null once the request is disposed of.</summary>
    public BaseTask? task;

    private AsyncRequest.AsyncRequestAction? callback;

    [Exposed]
    public BaseRequest(BaseTask task)
    {
        this.task = task;
        task.Retain();
    }

    [Exposed] public string path => task?.path ?? "";

    [Exposed] public bool disposed => task is null;

    // ---- State -----------------------------------------------------------------------------------------------

    [Exposed] public virtual bool isLoading => task is { isLoading: true };

    /// <summary>Whether the load has ended or the request is disposed of.</summary>
    [Exposed] public virtual bool isDone => task is null or { isDone: true };

    /// <summary>The progress of the load, 0 to 1; 0 once the request is disposed of.</summary>
    [Exposed] public float progress => task?.progress ?? 0;

    [Exposed] public bool isError => task is null or { isError: true };

    [Exposed] public string error => task is null ? "request canceled" : task.error;

    // ---- Result ----------------------------------------------------------------------------------------------

    [Exposed] public object? res => task?.res;

    [Exposed] public EngineObject? asset => (res as EngineObject).OrNull();

    [Exposed] public GameObject? gameObject => (res as GameObject).OrNull();

    // ---- Waiting ---------------------------------------------------------------------------------------------

    /// <summary>Runs an action when the load has ended, at once if it has already; never if the request is disposed of first.</summary>
    [Exposed]
    public void AddAction(Action action)
    {
        if (task is null) return;
        if (task.HasEnded)
        {
            action();
            return;
        }

        // The action of another request, which runs first, may dispose of this one.
        AsyncRequest.AsyncRequestAction added = () =>
        {
            if (!disposed) action();
        };
        callback += added;
        task.AddAction(added);
    }

    /// <summary>Blocks until the load is done.</summary>
    [Exposed] public void WaitForLoad() => task?.WaitForLoad();

    [Exposed] public virtual object? Current => null;

    [Exposed] public virtual bool MoveNext() => !isDone;

    [Exposed]
    public virtual void Reset()
    {
    }

    /// <summary>Does nothing: the load has already started. Exists so that scripts can start all kinds of requests alike.</summary>
    [Exposed]
    public void Start()
    {
    }

    /// <summary>Releases the result, which other requests or its cache time may keep loaded. Callbacks that have not run yet are dropped.</summary>
    [Exposed]
    public virtual void Dispose()
    {
        if (task is not { } held) return;
        task = null;
        foreach (var action in Delegate.EnumerateInvocationList(callback)) held.RemoveAction(action);
        callback = null;
        held.Release();
        GC.SuppressFinalize(this);
    }
}
