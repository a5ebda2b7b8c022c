namespace Engine.Loop;

/// <summary>An asynchronous operation that ends with a result or an error: a load, an unload, a download.</summary>
[Exposed]
public abstract class Operation : IWait
{
    private Action<Operation>? completed;

    [Exposed] public bool IsDone { get; private set; }

    /// <summary>The progress from 0 to 1; 1 only when done.</summary>
    [Exposed] public virtual float Progress => IsDone ? 1 : 0;

    /// <summary>The error message, or null.</summary>
    [Exposed] public string? Error { get; private set; }

    /// <summary>The result as an untyped object, or null; see <see cref="Operation{T}.Result"/>.</summary>
    [Exposed] public object? Result => Outcome;

    bool IWait.KeepWaiting => !IsDone;

    private protected virtual object? Outcome => null;

    /// <summary>Raised once, on the main thread. A handler added after the operation is done is called immediately.</summary>
    public event Action<Operation> Completed
    {
        add
        {
            if (IsDone) value(this);
            else completed += value;
        }
        remove => completed -= value;
    }

    /// <summary>Completes the operation synchronously: blocks the caller until it is done.</summary>
    [Exposed] public abstract void Finish();

    /// <summary>Cancels the operation if it supports that, as the loading of a scene does: it ends with an error instead of a result.</summary>
    [Exposed]
    public virtual void Cancel()
    {
    }

    protected void Succeed() => End(null);

    protected void Fail(string error) => End(error);

    private void End(string? error)
    {
        if (IsDone) return;
        Error = error;
        IsDone = true;
        var listeners = completed;
        completed = null;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener(this);
            }
            catch (Exception exception)
            {
                Log.Exception(exception);
            }
        }
    }
}

/// <summary>An asynchronous operation with a result.</summary>
public abstract class Operation<T> : Operation where T : class
{
    /// <summary>The result, or null while the operation runs and after a failure.</summary>
    public new T? Result { get; private set; }

    private protected override object? Outcome => Result;

    protected void Succeed(T result)
    {
        Result = result;
        Succeed();
    }
}
