namespace Nimbrel.Local;

/// <summary>A sequential task queue on background threads. The local kits run longer operations on it, so as not to block their caller.</summary>
internal sealed class TaskQueue
{
    private readonly Lock queueing = new();
    private Task last = Task.CompletedTask;

    public void Run(Action answer)
    {
        lock (queueing) last = last.ContinueWith(_ => Guarded(answer), TaskScheduler.Default);
    }

    /// <summary>Waits for the queued tasks, but for 1 second at most.</summary>
    public void Finish()
    {
        lock (queueing) last.Wait(TimeSpan.FromSeconds(1));
    }

    private static void Guarded(Action answer)
    {
        try
        {
            answer();
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
        }
    }
}
