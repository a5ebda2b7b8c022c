namespace Engine.Loop;

/// <summary>Work that goes on in the background and ends in a result or an error: a load, an unload, a download.</summary>
[Exposed]
public abstract class Operation : IWait
{
    private Action<Operation>? completed;

    [Exposed] public bool IsDone { get; private set; }

    /// <summary>0 to 1, and 1 only when done.</summary>
    [Exposed] public virtual float Progress => IsDone ? 1 : 0;

    /// <summary>What went wrong, or null.</summary>
    [Exposed] public string? Error { get; private set; }

    /// <summary>What came of it, for those who don't know its type; see <see cref="Operation{T}.Result"/>.</summary>
    [Exposed] public object? Result => Outcome;

    bool IWait.KeepWaiting => !IsDone;

    private protected virtual object? Outcome => null;

    /// <summary>Runs once, on the main thread; at once when the operation is over already.</summary>
    public event Action<Operation> Completed
    {
        add
        {
            if (IsDone) value(this);
            else completed += value;
        }
        remove => completed -= value;
    }

    /// <summary>Completes the operation on the spot, however long that takes.</summary>
    [Exposed] public abstract void Finish();

    /// <summary>Gives the work up, so that nothing comes of it. Work that must be brought to its end goes on.</summary>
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

/// <summary>An operation that has something to show for it.</summary>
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
