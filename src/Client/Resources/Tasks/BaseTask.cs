using System.Collections;
using KX.Manager;

namespace Framework;

/// <summary>A reference-counted load operation. Requests for the same asset or bundle share one.</summary>
public abstract class BaseTask : AsyncRequest
{
    /// <summary>
    /// Tasks that ended during a step of a load. Their callbacks run after the step: they may wait for that load, which can't end within it.
    /// </summary>
    private static readonly Queue<BaseTask> endedInStep = [];

    /// <summary>The number of load steps that are running, one within the other: a step can wait for other tasks, which runs their steps.</summary>
    private static int stepDepth;

    /// <summary>The path of the asset or scene, or the name of the bundle.</summary>
    public string path = "";

    /// <summary>The result: an asset, a bundle or a new object; null before the end, after an error, and for scenes.</summary>
    public object? res;

    /// <summary>
    /// The reference count. It starts with the reference of the creator. The managers of assets and bundles keep theirs, so 1 means unused there.
    /// </summary>
    public int refCount = 1;

    private IEnumerator? routine;
    private Routine? coLoad;
    private bool isStepping;

    public bool isError => error.Length > 0;

    public bool isLoading => routine is not null;

    /// <summary>Whether the result is kept for a while although no request uses it.</summary>
    internal virtual bool IsCached => false;

    /// <summary>Whether the caller blocks until the load is done, so that no step may be deferred to a later frame.</summary>
    protected bool IsUrgent { get; private set; }

    // ---- Reference count -------------------------------------------------------------------------------------

    public virtual void Retain() => refCount++;

    /// <summary>Decrements the reference count. At 0 the task is destroyed, even while it is loading.</summary>
    public virtual void Release()
    {
        if (refCount <= 0) Log.Error($"task {path} is already destroyed!!!");
        else if (--refCount == 0) Destroy();
    }

    /// <summary>Releases the result, drops the callbacks and stops the load.</summary>
    public virtual void Destroy()
    {
        res = null;
        SetAction(null);
        StopLoad();
    }

    // ---- Loading ---------------------------------------------------------------------------------------------

    public override void OnStart() => Load(async: true);

    /// <summary>Starts the load: asynchronously, or blocking until it is done.</summary>
    public void Load(bool async)
    {
        StopLoad();
        if (!async)
        {
            LoadSync();
            return;
        }

        routine = LoadAsync();
        var running = ResourceManager.StartCoroutine(DoLoadAsync());
        if (isLoading) coLoad = running;
    }

    public virtual void LoadSync()
    {
        IsUrgent = true;
        routine = LoadAsync();
        while (TryStep()) WaitFor(routine.Current);
        StopLoad();
    }

    /// <summary>Runs the steps of the load. Yields what they wait for: requests, an operation, or null for the next frame.</summary>
    public abstract IEnumerator LoadAsync();

    /// <summary>Blocks until a running load is done. Returns at once when a step of that load calls it.</summary>
    public virtual void WaitForLoad()
    {
        if (routine is not { } steps || isStepping) return;
        coLoad?.Stop();
        IsUrgent = true;
        do WaitFor(steps.Current);
        while (TryStep());
        StopLoad();
    }

    public virtual void StopLoad()
    {
        routine = null;
        coLoad?.Stop();
        coLoad = null;
    }

    // ---- Result ----------------------------------------------------------------------------------------------

    public virtual void SetDone(object? res)
    {
        this.res = res;
        Succeed();
        RaiseEnd();
    }

    public void SetError(string error)
    {
        res = null;
        Fail($"{error}, path:{path}");
        Log.Error(this.error);
        RaiseEnd();
    }

    private void RaiseEnd()
    {
        if (stepDepth == 0) RunActions();
        else endedInStep.Enqueue(this);
    }

    // ----------------------------------------------------------------------------------------------------------

    private IEnumerator DoLoadAsync()
    {
        while (TryStep()) yield return routine!.Current;
        StopLoad();
    }

    /// <summary>Runs the next step, and returns whether there are more. An exception ends the load with an error.</summary>
    private bool TryStep()
    {
        bool hasNext = false;
        isStepping = true;
        stepDepth++;
        try
        {
            hasNext = routine is { } steps && steps.MoveNext();
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            SetError(exception.Message);
        }
        finally
        {
            isStepping = false;
            stepDepth--;
            while (stepDepth == 0 && endedInStep.TryDequeue(out var ended)) ended.RunActions();
        }

        // A callback may have waited for this very task, or stopped it.
        return hasNext && isLoading;
    }

    private static void WaitFor(object? wait)
    {
        switch (wait)
        {
            case Operation operation:
                operation.Finish();
                break;
            case BaseRequest request:
                request.WaitForLoad();
                break;
            case WaitAll all:
                foreach (var request in all.Requests) WaitFor(request);
                break;
        }
    }
}
