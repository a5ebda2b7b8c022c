namespace KX.Core;

/// <summary>Defers the callbacks of an object until a change of its state is complete, because a callback may request the next change.</summary>
internal sealed class DeferredCallbacks
{
    private List<Action> pending = [];
    private int openChanges;

    /// <summary>Begins a change of state; disposing the result ends it. In nested changes, callbacks wait for the end of the outermost one.</summary>
    public Change Begin()
    {
        openChanges++;
        return new Change(this);
    }

    /// <summary>Raises a callback at the end of the outermost change in progress, or at once if there is none.</summary>
    public void Raise(Action callback)
    {
        if (openChanges > 0) pending.Add(callback);
        else callback();
    }

    private void End()
    {
        if (--openChanges > 0 || pending.Count == 0) return;
        var raised = pending;
        pending = [];
        foreach (var callback in raised)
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

    /// <summary>A change of state in progress. Callbacks wait until it is disposed of.</summary>
    public readonly struct Change(DeferredCallbacks owner) : IDisposable
    {
        public void Dispose() => owner.End();
    }
}
