using System.Collections;
using KX.Manager;

namespace Framework;

/// <summary>One load, shared by all who ask for the same thing. It lives as long as somebody holds it.</summary>
public abstract class BaseTask : AsyncRequest
{
    /// <summary>Tasks that ended within the step of a task. Their actions run after that step, since they may wait for any task, also for the one that takes it.</summary>
    private static readonly Queue<BaseTask> endedInStep = [];

    /// <summary>How many tasks are taking a step, one within the other.</summary>
    private static int stepDepth;

    /// <summary>What is loaded; also what the task is known by.</summary>
    public string path = "";

    /// <summary>What came of it: an asset, a bundle, a new object. Scenes give nothing.</summary>
    public object? res;

    /// <summary>How many hold the task. Whoever makes it is the first.</summary>
    public int refCount = 1;

    private IEnumerator? routine;
    private Routine? coLoad;
    private bool isStepping;

    public bool isError => error.Length > 0;

    public bool isLoading => routine is not null;

    /// <summary>It is to stay for a while although nobody uses it.</summary>
    internal virtual bool IsCached => false;

    /// <summary>Somebody waits for the end within a call, so nothing may be put off to a later frame.</summary>
    protected bool IsUrgent { get; private set; }

    // ---- Holding ---------------------------------------------------------------------------------------------

    public virtual void Retain() => refCount++;

    /// <summary>Lets go. The last one to do so ends the task, loaded or not.</summary>
    public virtual void Release()
    {
        if (refCount <= 0) Log.Error($"task {path} is already destroyed!!!");
        else if (--refCount == 0) Destroy();
    }

    /// <summary>Gives back what the task holds itself.</summary>
    public virtual void Destroy()
    {
        res = null;
        SetAction(null);
        StopLoad();
    }

    // ---- Loading ---------------------------------------------------------------------------------------------

    public override void OnStart() => Load(async: true);

    /// <summary>Begins to load: step by step while the game goes on, or all within the call.</summary>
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

    /// <summary>The steps of the load. They yield what they wait for: a request, an operation, or null for the next frame.</summary>
    public abstract IEnumerator LoadAsync();

    /// <summary>Finishes a running load within the call.</summary>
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

    // ---- The end ---------------------------------------------------------------------------------------------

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

    /// <summary>Takes the next step. One that fails ends the load with an error: whoever waits for it must not wait for ever.</summary>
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

        // An action may have waited for this very task, or given it up.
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
